import { rowButtonId } from "./list-state";

/** The largest number of rows that can stay in place while the others are moved past them. */
export function findStaying(places: readonly number[]): ReadonlySet<number> {
  /** By length: the run of rising places that leaves most room for further ones. */
  const runs: number[][] = [[]];
  for (const place of places) {
    const longest = runs.findLastIndex((run) => (run.at(-1) ?? -1) < place);
    runs[longest + 1] = [...runs[longest]!, place];
  }
  return new Set(runs.at(-1));
}

/** Newer browsers move an element without taking it out: its animations go on, and it keeps the focus. */
type Movable = Element & { moveBefore?: (row: Element, next: Element | null) => void };

/** Brings the drawn rows into the chats' order. */
export function arrangeRows(list: Movable, chatIds: readonly string[]): void {
  const drawn = [...list.children];
  const rows = chatIds.flatMap((id) => document.getElementById(rowButtonId(id))?.closest("li") ?? []);
  const places = rows.map((row) => drawn.indexOf(row));
  const staying = findStaying(places);
  if (staying.size === rows.length) return;
  const focused = document.activeElement;
  let next: Element | null = null;
  for (const [at, row] of [...rows.entries()].reverse()) {
    if (!staying.has(places[at]!)) {
      if (list.moveBefore) list.moveBefore(row, next);
      else list.insertBefore(row, next);
    }
    next = row;
  }
  if (focused !== document.activeElement) (focused as HTMLElement).focus({ preventScroll: true });
}
