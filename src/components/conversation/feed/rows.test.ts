import { expect, it } from "vitest";
import { newUuids } from "@/platform/ids";
import type { Row, RowList } from "@/stores/conversation";
import { type FeedRow, foldRows, placeRows } from "./rows";

/** "a1" is by a, on the first day of the month. */
const row = (name: string, fields: Partial<Row> = {}): Row => ({
  id: name,
  _key: name,
  sender_id: name[0],
  created_at: `2026-01-0${name[1]}T12:00:00.000Z`,
  ...fields,
});
const listOf = (...rows: Row[]): RowList => ({
  order: rows.map(({ _key }) => _key),
  byKey: Object.fromEntries(rows.map((each) => [each._key, each])),
  hasOlder: false,
  hasNewer: false,
});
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

it("gives the same rows for what stayed as it was", () => {
  const rows = [row("a1"), row("b1"), row("b1x")];
  const before = derive(listOf(...rows));
  const after = derive(listOf(...rows, row("b1y")), "", 10, before);
  // the last of b's run isn't the last any more
  expect(after.map((each, at) => each === before[at])).toEqual([true, true, false, false]);
});
