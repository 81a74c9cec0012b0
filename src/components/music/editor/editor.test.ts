/*
 * Checks the sorting arithmetic without a page, then the requests that saving an edited playlist
 * makes. The sorting cases use rows of unequal height, so that a step mistaken for a fixed size
 * shows up. For saving, fetch is replaced by a stub that writes each request down as one line and
 * can refuse those with a chosen beginning; the tests compare these lines in order.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Track } from "@/server/api/records";
import { Saving } from "./Saving";
import { autoScrollStep, placeAmong, reorderStep, shiftsOf } from "./sorting";

const heights: Record<string, number> = { a: 56, b: 56, c: 80, d: 56 };
const heightOf = (id: string) => heights[id] ?? 0;

// Each case gives the row, the pointer's way, the new order, and how far the row then lies from
// its new place. Half of "b" is 28 px: at 27 nothing changes, at 29 they swap and 29 - 56 leaves
// -27. For "c", 80 px high, the limit is 40 px beyond the first swap. At 1000 px the row stops
// after 56 + 80 + 56 = 192.
it.each([
  ["a", 27, "abcd", 27],
  ["a", 29, "bacd", -27],
  ["a", 56 + 39, "bacd", 39],
  ["a", 56 + 41, "bcad", -39],
  ["a", 1000, "bcda", 1000 - 192],
  ["d", -41, "abdc", 39],
  ["d", -1000, "dabc", -1000 + 192],
])("drags %s by %i px", (id, by, order, offset) => {
  const start = { id, order: ["a", "b", "c", "d"], startY: 500 };
  const next = reorderStep(start, 500 + by, heightOf);
  expect([next.order.join(""), 500 + by - next.startY]).toEqual([order, offset]);
});

// "a" ends below "b" and "c", at 56 + 80 = 136; each of those moves up by the 56 px that "a" took.
it("draws every row where it will stand", () =>
  expect(Object.fromEntries(shiftsOf(["a", "b", "c"], ["b", "c", "a"], heightOf))).toEqual({
    a: 136,
    b: -56,
    c: -56,
  }));

// The edge zone is 56 px deep, so it ends at 156 and begins again at 544. At 155 one pixel divided
// by 6 rounds up to a whole step; at 70, outside the list, 86 / 6 gives 15.
it.each([
  [300, 0],
  [155, -1],
  [100, -10],
  [70, -15],
  [545, 1],
  [600, 10],
])("scrolls for a pointer at %i by %i px", (y, step) =>
  expect(autoScrollStep(y, { top: 100, bottom: 600 })).toBe(step),
);

it("keeps what was taken out at its old place", () => {
  const all = ["a", "b", "c", "d"].map((id) => ({ id }));
  // "b" is not among the sorted ids and keeps the second place; "d", "a" and "c" fill the others
  // in turn.
  expect(placeAmong(all, ["d", "a", "c"]).map(({ id }) => id)).toEqual(["d", "b", "a", "c"]);
});

const tracks: Track[] = ["a", "b", "c"].map((id) => ({ id, title: id, file_url: `/${id}` }));
let sent: string[];
/**
 * Requests whose line begins with this text get a 400: a bare method hits every path, a longer
 * text picks out one request.
 */
let refused = "";

beforeEach(() => {
  sent = [];
  refused = "";
  vi.stubGlobal("localStorage", { getItem: () => "token", setItem() {}, removeItem() {} });
  vi.stubGlobal("fetch", async (url: string, { method = "GET", body }: RequestInit) => {
    const path = new URL(url).pathname.replace("/api/playlists/p/", "");
    // Empty parts are dropped, so a request to the playlist itself has no gap between method and
    // body.
    const line = [method, path, body].filter(Boolean).join(" ");
    sent.push(line);
    if (refused && line.startsWith(refused)) return Response.json({ error: "Нельзя" }, { status: 400 });
    return Response.json({ playlist: { id: "p", plays: 4 }, tracks: [] });
  });
});
afterEach(() => vi.unstubAllGlobals());

const wishes = { name: "Лес", removed: ["b"], captions: new Map(), order: ["c", "a"] };

it("saves what has changed, and after a failure only what is left", async () => {
  const saving = new Saving({ id: "p", name: "Лес" }, tracks, "Лес");
  // Only "c" really changes: the caption of "a" is the same once trimmed, and no request for it is
  // expected.
  const captions = new Map([
    ["a", { title: " a ", artist: "" }],
    ["c", { title: "В", artist: "Хор" }],
  ]);
  refused = "PATCH";
  await expect(saving.save({ ...wishes, name: "Бор", captions })).rejects.toThrow("Нельзя");
  refused = "PATCH tracks/c/";
  await expect(saving.save({ ...wishes, name: "Бор", captions })).rejects.toThrow("Нельзя");
  // The removal went through before the caption failed, so the next attempt must not send it
  // again.
  expect([saving.has("b"), saving.hasSaved]).toEqual([false, true]);
  refused = "";
  const { playlist } = await saving.save({ ...wishes, name: "Бор", captions });
  expect(playlist).toMatchObject({ id: "p", plays: 4 });
  const caption = 'PATCH tracks/c/ {"title":"В","artist":"Хор"}';
  expect(sent).toEqual(
    [
      'PATCH  {"name":"Бор"}',
      'PATCH  {"name":"Бор"}',
      "DELETE tracks/b/",
      caption,
      caption,
      'POST tracks/reorder/ {"ids":["c","a"]}',
    ].map((line) => line.replace("PATCH  ", "PATCH ")),
  );
});

it("only reads the playlist anew when nothing has changed", async () => {
  // The default playlist is shown under a translated title. Handing that title back unchanged must
  // not count as renaming it.
  const saving = new Saving({ id: "p", name: "Моя музыка", is_default: true }, tracks, "My music");
  await saving.save({ name: "My music", removed: [], captions: new Map(), order: ["a", "b", "c"] });
  expect(sent).toEqual(["GET"]);
});
