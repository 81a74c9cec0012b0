/*
 * Checks how messages are folded into rows, how these are placed beside each other, and how the
 * drawn window grows. Short names such as "a1x" carry author and day, and `show` turns the result
 * into a line of text to compare. Folding step by step is held against folding the whole list, and
 * object identity is checked too, since redrawing depends on it.
 */
import { expect, it } from "vitest";
import { newUuids } from "@/platform/ids";
import { conversationOf, type Row, type RowList, RowsByKey } from "@/stores/conversation";
import { growWindow, sliceOf } from "./row-window";
import { type FeedRow, type Folded, foldNext, foldRows, placeRows } from "./rows";

/** "a1" is by a, on the first day of the month. */
const row = (name: string, fields: Partial<Row> = {}): Row => ({
  id: name,
  _key: name,
  sender_id: name[0],
  created_at: `2026-01-0${name[1]}T12:00:00.000Z`,
  ...fields,
});
/**
 * The order is taken as given, not sorted by date, so a case can put a message anywhere.
 */
const listOf = (...rows: Row[]): RowList => ({
  order: rows.map(({ _key }) => _key),
  byKey: RowsByKey.of(rows),
  hasOlder: false,
  hasNewer: false,
});
/**
 * Cut after folding, so an album counts as one row in `count`. Placing sees only what is left: of
 * a1, a1x and a1y with a count of 2, a1x has no row before it and begins both day and run.
 */
const derive = (list: RowList, hidden = "", count = 10, before: readonly FeedRow[] = []) =>
  placeRows(foldRows(list, ({ id }) => id === hidden).slice(-count), list, null, before);
/** "|" begins a day, "<" a run, ">" ends one. */
const show = (rows: readonly FeedRow[]) =>
  rows
    .map(
      ({ keys, place }) =>
        `${place.newDay ? "|" : ""}${place.firstOfRun ? "<" : ""}${keys.join("+")}${place.lastOfRun ? ">" : ""}`,
    )
    .join(" ");

const album = { album_id: "album" };
/**
 * Names for sending, in the order they were made: they decide the order within an album, whatever
 * the list's order is.
 */
const made = newUuids(2);

it.each<[string, Row[], string, number, string]>([
  [
    "groups what one person wrote on one day",
    [row("a1"), row("a1x"), row("b1"), row("b2")],
    "",
    10,
    "|<a1 a1x> <b1> |<b2>",
  ],
  ["begins anew where it is cut", [row("a1"), row("a1x"), row("a1y")], "", 2, "|<a1x a1y>"],
  [
    "folds an album, also around another message",
    [row("a1", album), row("b1"), row("a1x", album)],
    "",
    10,
    "|<a1+a1x> <b1>",
  ],
  [
    "leaves a photo that couldn't be sent at first where it was put",
    [row("a1x", { ...album, client_id: made[1] }), row("b1"), row("a1", { ...album, client_id: made[0] })],
    "",
    10,
    "|<a1+a1x> <b1>",
  ],
  [
    "draws an album by its next message",
    [row("a1", album), row("a1x", album), row("a1y", album)],
    "a1",
    10,
    "|<a1x+a1y>",
  ],
  [
    "keeps a voice message out of an album",
    [row("a1", album), row("a1x", { ...album, voice_url: "v" })],
    "",
    10,
    "|<a1 a1x>",
  ],
])("%s", (_, rows, hidden, count, expected) => {
  expect(show(derive(listOf(...rows), hidden, count))).toBe(expected);
});

// Compared with `===`, since equal copies would still be drawn anew. The added b1y takes the end
// of the run from b1x, so b1x needs a new object while a1 and b1 keep theirs.
it("gives the same rows for what stayed as it was", () => {
  const rows = [row("a1"), row("b1"), row("b1x")];
  const before = derive(listOf(...rows));
  const after = derive(listOf(...rows, row("b1y")), "", 10, before);
  // the last of b's run isn't the last any more
  expect(after.map((each, at) => each === before[at])).toEqual([true, true, false, false]);
});

it("folds what comes to a list as it would fold all of it", () => {
  const { list, ...chat } = conversationOf("folding");
  const isLeftOut = ({ sender_id }: Row) => sender_id === "x";
  let before: RowList | null = null;
  let folded: readonly Folded[] = [];
  const kept: boolean[] = [];
  const look = () => {
    // The first look has nothing to build on and folds everything; later ones start from the
    // previous result.
    const held = list.get()!;
    const next = before ? foldNext(folded, before, held, isLeftOut) : foldRows(held, isLeftOut);
    expect(next).toEqual(foldRows(held, isLeftOut));
    kept.push(next === folded);
    [before, folded] = [held, next];
  };
  const sync = (...messages: Row[]) => chat.take({ from: "sync", messages, deleted: [] });
  const copy = (name: string): Row => ({ ...row(name), delivery: { state: "sending" } });
  // Each step builds on the list the earlier ones left, so their order matters. They mix plain
  // additions, which can be appended, with albums, older pages and removals, which need a full
  // fold.
  const steps = [
    () => sync(row("b2"), row("x2"), row("b3", album)),
    () => sync(row("b2", { content: "edited" })),
    () => sync(row("x4"), row("b4")),
    () => sync(row("b4x", album)),
    () => chat.add([copy("a5"), copy("a5x")]),
    () => chat.settle("a5x", row("a6")),
    () => sync(row("b5")),
    () => chat.take({ from: "older", messages: [row("b1")], hasMore: false }),
    () => chat.remove(["b4"]),
    () => sync(row("b5", album)),
  ];
  for (const act of steps) {
    act();
    look();
  }
  // Only the edit gives back the very same array: it adds no row and leaves album, author and
  // `client_id` alone.
  expect(kept.flatMap((isKept, at) => (isKept ? at : []))).toEqual([1]);
});

// At most 240 rows are drawn. In the first case 400 to 640 are; 20 more above make `rowWindow`
// 620, which is 20 too many, so `below` rises from 360 to 380. The last case has just 36 rows and
// drops none.
it.each([
  ["above", [600, 360], 20, 0, [380, 620]],
  ["below", [620, 380], 0, 20, [400, 640]],
  ["above the first screen", [24, 0], 12, 0, [964, 1000]],
])("draws more %s, and lets go of as many at the far end", (_, [rowWindow, below], up, down, drawn) => {
  const next = growWindow({ rowWindow: rowWindow!, below: below! }, 1000, up, down);
  expect(sliceOf(1000, next)).toEqual(drawn);
});
