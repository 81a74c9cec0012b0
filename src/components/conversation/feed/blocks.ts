import type { FeedRow } from "./rows";

/** A few rows in one element: it rests while it is far from the screen, and isn't drawn for what changes elsewhere. */
export interface Block {
  id: number;
  rows: readonly FeedRow[];
}

/** About a screenful. */
const MOST_ROWS = 12;

let lastId = 0;

/** Neighbours that stood in the same block until now, or in none. */
interface Run {
  id?: number;
  rows: FeedRow[];
}

function runsOf(rows: readonly FeedRow[], before: readonly Block[]): Run[] {
  const homes = new Map(before.flatMap(({ id, rows: held }) => held.map(({ keys }) => [keys[0], id])));
  const runs: Run[] = [];
  for (const row of rows) {
    const id = homes.get(row.keys[0]);
    const last = runs.at(-1);
    const fits = last && last.id === id && (id !== undefined || last.rows.length < MOST_ROWS);
    if (fits) last.rows.push(row);
    else runs.push({ id, rows: [row] });
  }
  return runs;
}

export const isSame = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((each, at) => each === b[at]);

/**
 * The rows in blocks. Each stays in its own, since elsewhere it would be drawn anew; new ones join their neighbours while
 * these have room. What says the same as before is the same object.
 */
export function blockRows(rows: readonly FeedRow[], before: readonly Block[]): readonly Block[] {
  const blocks: Array<Run & Block> = [];
  const runs = runsOf(rows, before);
  runs.forEach((run, at) => {
    const [above, below] = [blocks.at(-1), runs[at + 1]];
    const hasRoom = (other: Run) => other.rows.length + run.rows.length <= MOST_ROWS;
    const isNew = run.id === undefined;
    if (above && (above.id === run.id || (isNew && (above.id === below?.id || hasRoom(above))))) {
      above.rows.push(...run.rows);
    } else if (isNew && below?.id !== undefined && hasRoom(below)) {
      below.rows.unshift(...run.rows);
    } else {
      // a block that was split keeps its id for one part only
      const isFree = run.id !== undefined && blocks.every(({ id }) => id !== run.id);
      blocks.push({ id: isFree ? run.id! : ++lastId, rows: run.rows });
    }
  });
  const known = new Map(before.map((block) => [block.id, block]));
  const next = blocks.map((block) => {
    const held = known.get(block.id);
    return held && isSame(held.rows, block.rows) ? held : block;
  });
  return isSame(next, before) ? before : next;
}
