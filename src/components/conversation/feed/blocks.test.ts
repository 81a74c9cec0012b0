/*
 * Calls `blockRows` step after step and checks sizes, ids and object identity of the blocks. Each
 * step passes earlier blocks as `before`, so rows are judged by where they stood. `rowOf` must
 * give one object per key, since rows are compared with `===`.
 */
import { expect, it } from "vitest";
import { type Block, blockRows } from "./blocks";
import type { FeedRow } from "./rows";

/** Each row once: what is drawn twice as the same object is the same row. */
const made = new Map<string, FeedRow>();
const rowOf = (key: string): FeedRow => {
  const row = made.get(key) ?? { keys: [key], place: {} as FeedRow["place"] };
  made.set(key, row);
  return row;
};
const range = (from: number, to: number) => Array.from({ length: to - from }, (_, at) => `${from + at}`);
const block = (keys: string[], before: readonly Block[] = []) => blockRows(keys.map(rowOf), before);
const sizes = (blocks: readonly Block[]) => blocks.map(({ rows }) => rows.length);

it("leaves every row where it is while others come, go and stand between them", () => {
  const first = block(range(100, 130));
  expect(sizes(first)).toEqual([12, 12, 6]);

  const newer = block(range(100, 131), first);
  expect(sizes(newer)).toEqual([12, 12, 7]);
  expect(newer.map((each, at) => each === first[at])).toEqual([true, true, false]);
  expect(newer[2]!.id).toBe(first[2]!.id);

  // Twenty new rows make runs of 12 and 8; the 8 fit neither into the full block above nor into
  // the one below.
  const older = block(range(80, 131), newer);
  expect(sizes(older)).toEqual([12, 8, 12, 12, 7]);
  expect(older.slice(2)).toEqual(newer);
  expect(sizes(block(range(77, 131), older))).toEqual([3, 12, 8, 12, 12, 7]);

  const between = block([...range(100, 105), "late", ...range(105, 130)], first);
  expect(sizes(between)).toEqual([13, 12, 6]);
  expect(between.map(({ id }) => id)).toEqual(first.map(({ id }) => id));

  expect(sizes(block(range(106, 130), first))).toEqual([6, 12, 6]);
  expect(block(range(100, 130), first)).toBe(first);
});

it("draws a row once that has moved away from its block", () => {
  const before = block(range(0, 24));
  // Row 0 lands inside the second block: it and 20 to 23 then get new ids, which makes four
  // blocks.
  const after = block([...range(1, 20), "0", ...range(20, 24)], before);
  expect(after.flatMap(({ rows }) => rows.map(({ keys }) => keys[0]))).toEqual([
    ...range(1, 20),
    "0",
    ...range(20, 24),
  ]);
  expect(new Set(after.map(({ id }) => id)).size).toBe(after.length);
});
