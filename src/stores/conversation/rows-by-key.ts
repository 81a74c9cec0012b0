import type { Row, RowList } from "./types";

type Rows = RowList["byKey"];
type OpenRows = Record<string, Row | undefined>;

/**
 * What has changed since, over the rows that were there before: they are its prototype, so reading a row by its key finds
 * it wherever it lies. Copying all for each message would take the longer the more were read, 16 ms for 10,000.
 */
const layers = new WeakSet<Rows>();
/** So many changes are copied with each further one. */
const MOST_COPIED = 64;
/** What lies below a full layer is joined with it, unless it is so much larger. */
const MUCH_LARGER = 4;

const below = (layer: Rows): Rows => Object.getPrototypeOf(layer);
const sizeOf = (layer: Rows): number => Object.keys(layer).length;

/** Both as one; what lies below them stays there. */
function join(upper: Rows, lower: Rows): Rows {
  if (!layers.has(lower)) return { ...lower, ...upper };
  const joined = Object.assign(Object.create(below(lower)), lower, upper);
  layers.add(joined);
  return joined;
}

/** The same rows, to be changed; undefined stands for one that is gone. */
export function copyRows(rows: Rows): OpenRows {
  let kept = rows;
  let copy: OpenRows | undefined;
  if (layers.has(rows)) {
    let size = sizeOf(rows);
    if (size < MOST_COPIED) copy = Object.assign(Object.create(below(rows)), rows);
    else {
      for (let lower = below(rows); layers.has(kept); lower = below(kept)) {
        if (sizeOf(lower) > MUCH_LARGER * size) break;
        kept = join(kept, lower);
        size = sizeOf(kept);
      }
    }
  }
  copy ??= Object.create(kept) as OpenRows;
  layers.add(copy as Rows);
  return copy;
}

/** As if all lay in one object: in the order in which they came. */
export function keysIn(rows: Rows): string[] {
  const keys = new Set<string>();
  const collect = (layer: Rows) => {
    if (layers.has(layer)) collect(below(layer));
    for (const key of Object.keys(layer)) keys.add(key);
  };
  collect(rows);
  return [...keys].filter((key) => rows[key]);
}

/** Every row that is held, also those under way that stand in no order. */
export const rowsIn = (list: Pick<RowList, "byKey"> | null | undefined): Row[] =>
  list ? keysIn(list.byKey).map((key) => list.byKey[key]!) : [];
