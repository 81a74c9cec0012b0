/*
 * Runs the layered rows beside a plain Map through 3000 changes, then compares them at several
 * moments, so that joining layers can neither lose a row nor alter an earlier list.
 */
import { expect, it } from "vitest";
import { RowsByKey, rowsIn } from "./rows-by-key";
import type { Row } from "./types";

const rowAt = (key: string, content: string): Row => ({ _key: key, id: key, content, created_at: "" });

it("finds and lists every row after any number of changes, and leaves earlier lists as they were", () => {
  const first = Array.from({ length: 500 }, (_, at) => rowAt(`k${at}`, "first"));
  let byKey = RowsByKey.of(first);
  const plain = new Map(first.map((row) => [row._key, row]));
  const earlier: Array<{ byKey: RowsByKey; rows: Row[] }> = [];
  for (let step = 0; step < 3000; step++) {
    // old ones and new ones, some of them often, and every seventh goes
    const key = `k${(step * 37) % 900}`;
    // Steps 0, 7, 14 and so on remove their key, whether or not it is held.
    const row = step % 7 === 0 ? undefined : rowAt(key, `step ${step}`);
    // `set` writes in place, so without a fresh copy the lists in `earlier` would change too.
    byKey = byKey.copy();
    byKey.set(key, row);
    if (row) plain.set(key, row);
    else plain.delete(key);
    if (step % 500 === 0) earlier.push({ byKey, rows: [...plain.values()] });
  }
  earlier.push({ byKey, rows: [...plain.values()] });
  // A key removed and set again moves to the Map's end, but may keep its old place in the layers.
  const byName = (a: Row, b: Row) => a._key.localeCompare(b._key);
  for (const { byKey: held, rows } of earlier) {
    expect(rowsIn({ byKey: held }).sort(byName)).toEqual(rows.sort(byName));
    for (const row of rows) expect(held.get(row._key)).toBe(row);
  }
});
