import type { WindowState } from "@/components/conversation/state";

export function startSelection({ marks }: WindowState, key: string): void {
  // a phone's keyboard makes room for the bar; whoever goes by keys goes on from the row
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && !focused.matches(".msg-row")) focused.blur();
  marks.set((held) => ({ ...held, selection: new Set([key]) }));
}

export const endSelection = ({ marks }: WindowState): void =>
  marks.set((held) => (held.selection ? { ...held, selection: null } : held));

/** Takes a message into the selection, or out of it. */
export function select({ marks }: WindowState, key: string): void {
  marks.set((held) => {
    const selection = new Set(held.selection);
    if (!selection.delete(key)) selection.add(key);
    return { ...held, selection };
  });
}
