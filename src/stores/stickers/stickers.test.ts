/*
 * Tests sticker search, usage counts, reading the end of a typed text, and the loading of sticker
 * and emoji packs. Search runs on small hand-made indexes, while the index tests go through the
 * real API client with a faked `fetch`, and the last two replace single API methods. A map plays
 * the part of `localStorage` and is emptied before each test, so that uses counted in one can't
 * change the ranking in the next. The loaders share state across tests, which is why the index
 * tests begin by reporting a change.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { api } from "@/server/api";
import type { Sticker, StickerPackEntry } from "@/server/api/records";
import {
  areEmojiPacksComing,
  customEmojiFor,
  emojiPacks,
  getMyPacks,
  lastWord,
  loadCustomEmojiIndex,
  loadEmojiPacks,
  loadStickerIndex,
  noteStickerUse,
  type StickerIndexEntry,
  searchStickers,
  tellPacksChanged,
  trailingEmoji,
} from ".";
import { normalizeKeyword } from "./searching";

const storage = new Map<string, string>();
beforeEach(() => {
  storage.clear();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
});
// The index tests fake the clock, and every test replaces globals: neither may reach the next
// test.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * The keyword is stored normalised, but the id keeps the raw word, so that expected results can be
 * read as words.
 */
const entry = (keyword: string, emoji?: string, id = keyword): StickerIndexEntry => ({
  id,
  file_url: "",
  emoji,
  keyword: normalizeKeyword(keyword),
  pack: "p",
});
const find = (index: StickerIndexEntry[], text: string) => searchStickers(index, text).map(({ id }) => id);

describe("a typed word finds a sticker", () => {
  // Tolerance grows with length: the keyword "ок" isn't found by "окно", and "кот" isn't found by
  // "кит", but "привет" survives one wrong letter. An empty text must not match an empty keyword.
  it.each([
    ["ок", "ок", true],
    ["ок", "окно", false],
    ["кот", "котик", true],
    ["котик", "кот", true],
    ["кот", "кит", false],
    ["привет", "превет", true],
    ["привет", "приве", true],
    ["привет", "прывет", true],
    ["привет", "прыв", true],
    ["привет", "приветт", true],
    ["привет", "правда", false],
    ["Ёж, привет.", "ежпривет", true],
    ["🔥", "🔥", true],
    ["🔥", "огонь🔥", false],
    ["", "", false],
  ])("%j by %j: %s", (keyword, text, isFound) =>
    expect(find([entry(keyword)], text)).toHaveLength(isFound ? 1 : 0),
  );

  it("by its emoji too, however that is written, but never by a flag", () => {
    // The stored heart carries a variation selector and the typed one is the bare U+2764, so the
    // two are equal only once that selector is ignored.
    expect(find([entry("", "❤️", "heart")], "\u2764")).toEqual(["heart"]);
    expect(find([entry("", "🇰🇷", "flag")], "🇰🇷")).toEqual([]);
  });

  it("what is sent most first, then what is closest, then in pack order", () => {
    // The weaker matches stand first, so pack order alone can't pass. Only "a" and "b" are equally
    // close, and they show that a tie keeps the order of the index.
    const index = [
      entry("приветик"),
      entry("превет"),
      entry("привет", undefined, "a"),
      entry("привет", undefined, "b"),
    ];
    expect(find(index, "привет")).toEqual(["a", "b", "приветик", "превет"]);
    // A single use outweighs closeness: the misspelt word goes from last place to first.
    noteStickerUse("превет");
    expect(find(index, "привет")[0]).toBe("превет");
  });

  it("among two thousand within a few milliseconds", () => {
    // 7919 shares no factor with 2000, so the remainders give every number from 0 to 1999 once, in
    // scattered order: 0, 1919, 1838 and so on.
    const index = Array.from({ length: 2000 }, (_, i) => entry(`слово${(i * 7919) % 2000}`, "🔥", String(i)));
    // An untimed first run keeps one-time costs out of the measurement.
    find(index, "слово1");
    const times = Array.from({ length: 10 }, () => {
      const begin = performance.now();
      find(index, "слово1");
      return performance.now() - begin;
    });
    // the others were interrupted
    expect(Math.min(...times)).toBeLessThan(50);
  });
});

it("counts two hundred stickers, and a new one can rise among them", () => {
  // Each old sticker is counted twice and the new one once, so the new one has the lowest count of
  // all 201 and stays only because it was just sent. The old ones tie at two, and the stable sort
  // drops the first of them, "old-0".
  for (let i = 0; i < 200; i++) for (const _ of [1, 2]) noteStickerUse(`old-${i}`);
  noteStickerUse("new");
  const uses = JSON.parse(storage.get("sticker-usage")!);
  expect([Object.keys(uses).length, uses.new, uses["old-0"]]).toEqual([200, 1, undefined]);
});

// The whole last visible character counts, not its last code point: a joined family, a hand with
// its skin tone, a keycap. Flags pair up from the left, so four regional letters end in the second
// flag. Anything after the emoji, even a space, means there is none.
it.each([
  ["привет 🔥", "🔥"],
  ["семья 👨‍👩‍👧👋🏽", "👋🏽"],
  ["👨‍👩‍👧‍👦", "👨‍👩‍👧‍👦"],
  ["🇷🇺🇰🇷", "🇰🇷"],
  ["нажми 5️⃣", "5️⃣"],
  ["❤️", "❤️"],
  ["🔥 ", undefined],
  ["🔥а", undefined],
])("%j ends in the emoji %j", (text, emoji) => expect(trailingEmoji(text)).toBe(emoji));

it.each([
  ["ну привет", "привет"],
  ["привет ", ""],
  ["", ""],
])("%j ends in the word %j", (text, word) => expect(lastWord(text)).toBe(word));

describe("the indexes", () => {
  // Null, here or for one pack in `contents`, makes the faked server answer with status 400.
  let packs: StickerPackEntry[] | null;
  let contents: Record<string, Sticker[] | null>;
  // Counts requests for the list of packs only, not those for a pack's contents.
  let asked: number;
  /** As screens do it: replies from before a change serve nobody. */
  const change = async () => {
    await api.saveStickerPack("a");
    tellPacksChanged("a");
  };
  beforeEach(async () => {
    // Only the date is faked: real timers and promises go on, while a test can still move the
    // clock.
    vi.useFakeTimers({ toFake: ["Date"] });
    asked = 0;
    // The second entry wraps its pack in a `pack` field, a form that the loaders have to accept as
    // well.
    packs = [
      { id: "a", name: "", kind: "sticker" },
      { pack: { id: "b", name: "", kind: "sticker" } },
      { id: "e", name: "", kind: "emoji" },
    ];
    contents = {
      a: [
        { id: "1", file_url: "", keyword: "Привет." },
        { id: "2", file_url: "" },
      ],
      b: [{ id: "3", file_url: "", emoji: "🔥" }],
      e: [{ id: "4", file_url: "", emoji: "❤️", repaint: true }],
    };
    storage.set("access_token", "token");
    vi.stubGlobal("fetch", async (url: string) => {
      const pack = new URL(url).searchParams.get("pack");
      if (!pack) asked++;
      const answer = pack ? contents[pack] : packs;
      return answer ? Response.json(answer) : Response.json({}, { status: 400 });
    });
    // Drops the index that an earlier test left behind. The counter is reset afterwards, so that
    // nothing asked up to here is counted.
    await change();
    asked = 0;
  });
  const ids = async () => (await loadStickerIndex()).map(({ id }) => id);

  it("hold what can be found, and are built once for everybody", async () => {
    // Both calls start before either reply is in, and have to share one request. Sticker "2" has
    // neither keyword nor emoji, so nothing could find it and it is left out.
    expect(await Promise.all([ids(), ids()])).toEqual([
      ["1", "3"],
      ["1", "3"],
    ]);
    expect(asked).toBe(1);
    expect(customEmojiFor(await loadCustomEmojiIndex(), "\u2764")).toMatchObject([
      { id: "4", repaint: true },
    ]);
  });

  it("are built anew after a change, also when one was just being built", async () => {
    // Deliberately not awaited: this build is still running when the change comes.
    const old = ids();
    contents.a = [];
    await change();
    expect(await ids()).toEqual(["3"]);
    // The outdated build ends last here and must not replace the newer index.
    await old;
    expect(await ids()).toEqual(["3"]);
  });

  it("aren't kept long when something was missing", async () => {
    contents.b = null;
    expect(await ids()).toEqual(["1"]);
    contents.b = [{ id: "3", file_url: "", emoji: "🔥" }];
    // The incomplete index still serves at first, though the pack could be loaded again by now.
    // Only after thirty seconds is it built anew.
    expect(await ids()).toEqual(["1"]);
    vi.advanceTimersByTime(30_000);
    expect(await ids()).toEqual(["1", "3"]);
    await change();
    packs = null;
    expect(await ids()).toEqual([]);
  });
});

it("expects packs of custom emoji where the last answer has named some", async () => {
  expect(areEmojiPacksComing()).toBe(false);
  const isComingAfter = async (packs: StickerPackEntry[]) => {
    vi.spyOn(api, "getMyStickerPacks").mockResolvedValueOnce(packs);
    await getMyPacks();
    return areEmojiPacksComing();
  };
  expect(await isComingAfter([{ id: "e", name: "e", kind: "emoji" }])).toBe(true);
  expect(await isComingAfter([{ id: "s", name: "s", kind: "sticker" }])).toBe(false);
});

it("keeps what was known of a pack whose emoji couldn't be loaded, and tells that it failed", async () => {
  vi.spyOn(api, "getMyStickerPacks").mockResolvedValue([
    { id: "a", name: "a", kind: "emoji" },
    { id: "b", name: "b", kind: "emoji" },
  ]);
  const contents = vi
    .spyOn(api, "getStickers")
    .mockImplementation(async (id) => [{ id: `${id}1`, file_url: "" }]);
  const ids = () => emojiPacks.get().map(({ items }) => items.map(({ id }) => id));
  await loadEmojiPacks();
  // In the second round one pack fails and the other answers with an empty list.
  contents.mockImplementation(async (id) => {
    if (id === "a") throw new Error("lost");
    return [];
  });
  await expect(loadEmojiPacks()).rejects.toThrow("lost");
  // Pack "b" takes its empty answer although "a" failed. An empty reply replaces the old stickers,
  // a failed one doesn't.
  expect(ids()).toEqual([["a1"], []]);
});
