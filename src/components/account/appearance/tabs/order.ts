import type { NavTabId } from "@/server/api/records";

/** The place that a tab's left edge stands closest to. */
export function slotAt(left: number, slotWidth: number, count: number): number {
  return Math.min(count - 1, Math.max(0, Math.floor((left + slotWidth / 2) / slotWidth)));
}

export function moveTab(order: readonly NavTabId[], id: NavTabId, to: number): readonly NavTabId[] {
  const from = order.indexOf(id);
  return from === to ? order : order.toSpliced(from, 1).toSpliced(to, 0, id);
}

/** A new tab goes before the last one, which stands for the user. */
export const addTab = (order: readonly NavTabId[], id: NavTabId): readonly NavTabId[] =>
  order.toSpliced(order.at(-1) === "profile" ? -1 : order.length, 0, id);

/** While the Wall is switched off nobody sees its tab, and it keeps as many of the others before it as it had. */
export function withHiddenWall(shown: readonly NavTabId[], stored: readonly NavTabId[]): readonly NavTabId[] {
  const place = stored.indexOf("wall");
  if (place < 0 || shown.includes("wall")) return shown;
  const removed = stored.slice(0, place).filter((id) => !shown.includes(id));
  return shown.toSpliced(place - removed.length, 0, "wall");
}
