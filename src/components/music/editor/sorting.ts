/** Where a row goes that is dragged through a list, and how the list scrolls under it. */

export interface Dragging {
  id: string;
  /** All rows as they would stand if the dragged one were let go. */
  order: readonly string[];
  /** Where the pointer would stand if the row lay exactly in its place. */
  startY: number;
}

/** The row changes places with each neighbour of whose height it has passed half. */
export function reorderStep(
  { id, order, startY }: Dragging,
  y: number,
  heightOf: (id: string) => number,
): Dragging {
  const next = [...order];
  let at = next.indexOf(id);
  let start = startY;
  const pass = (step: 1 | -1): boolean => {
    const neighbour = next[at + step];
    const height = neighbour === undefined ? 0 : heightOf(neighbour);
    if (height === 0 || (y - start) * step < height / 2) return false;
    next[at] = neighbour!;
    next[at + step] = id;
    at += step;
    start += step * height;
    return true;
  };
  while (y > start && pass(1));
  while (y < start && pass(-1));
  return start === startY ? { id, order, startY } : { id, order: next, startY: start };
}

const EDGE_PX = 56;
const SLOWNESS = 6;

/** So many pixels a list scrolls with each frame while a row is held near its edge; faster towards it and beyond. */
export function autoScrollStep(y: number, { top, bottom }: Pick<DOMRect, "top" | "bottom">): number {
  if (y < top + EDGE_PX) return -Math.ceil((top + EDGE_PX - y) / SLOWNESS);
  if (y > bottom - EDGE_PX) return Math.ceil((y - (bottom - EDGE_PX)) / SLOWNESS);
  return 0;
}

/** How far each row lies from its place in the list as it is drawn. */
export function shiftsOf(
  drawn: readonly string[],
  order: readonly string[],
  heightOf: (id: string) => number,
): Map<string, number> {
  const topsOf = (ids: readonly string[]) => {
    let top = 0;
    return new Map(
      ids.map((id) => {
        const at = top;
        top += heightOf(id);
        return [id, at];
      }),
    );
  };
  const before = topsOf(drawn);
  return new Map([...topsOf(order)].map(([id, top]) => [id, top - (before.get(id) ?? 0)]));
}

/** The sorted ones among all, each hidden one at its old place. */
export function placeAmong<T extends { id: string }>(all: readonly T[], sorted: readonly string[]): T[] {
  const byId = new Map(all.map((item) => [item.id, item]));
  const seen = new Set(sorted);
  const rest = [...sorted];
  return all.map((item) => (seen.has(item.id) ? byId.get(rest.shift()!)! : item));
}
