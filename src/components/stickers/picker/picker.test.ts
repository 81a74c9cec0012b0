/*
 * Checks the picker's rules apart from its drawing: which tab and pack open, how emoji and sounds
 * are found and grouped, and where a menu goes. Nearly all of it is plain calls with tables of
 * input and result. The exceptions are the emoji search, which needs its groups loaded first, and
 * the pack list, which is read through a mocked request.
 */
import { beforeAll, describe, expect, it, vi } from "vitest";
import { api } from "@/server/api";
import type { NotificationSound, StickerPack } from "@/server/api/records";
import { RECENT, stickerPickerCache, tellPacksChanged } from "@/stores/stickers";
import { isBinding } from "./emoji/editing";
import { emojiFromCode, emojiGroups, findEmoji, loadEmojiGroups } from "./emoji/groups";
import { findSounds, offeredPacks } from "./sounds/offer";
import { placeMenu } from "./stickers/PackActions";
import { PackShelf, resolveRememberedPack } from "./stickers/shelf";
import { firstTab } from "./tabs";

/**
 * Does nothing: for the choice of a tab it matters whether a callback is given, not what it does.
 */
const act = () => {};

// Each row holds its title, the stored tab, the callbacks on offer and the tab expected. A stored
// tab that isn't on offer, or isn't a tab at all, gives way to another.
it.each([
  ["the last tab", "sounds", { onInsertEmoji: act }, "sounds"],
  ["no actions where none can be sent", "actions", { onInsertEmoji: act }, "emoji"],
  ["the last tab among all four", "actions", { onInsertEmoji: act, onSelectAction: act }, "actions"],
  [
    "stickers where the keyboard has the emoji",
    "actions",
    { onInsertEmoji: act, standardEmoji: false },
    "stickers",
  ],
  ["emoji there too when they were open", "emoji", { onInsertEmoji: act, standardEmoji: false }, "emoji"],
  ["stickers without a text to put emoji in", "emoji", {}, "stickers"],
  ["whatever is stored", "{}", { onInsertEmoji: act }, "emoji"],
])("opens on %s", (_, stored, offer, tab) => expect(firstTab(offer, stored)).toBe(tab));

// A lone code point gains the selector U+FE0F; a code that already ends in it doesn't get a second
// one, and a joined sequence stays as it is.
it.each([
  ["270b", "\u270b\ufe0f"],
  ["2764_fe0f", "\u2764\ufe0f"],
  ["1f468_200d_1f4bb", "👨‍💻"],
])("makes a text of the emoji %s", (code, text) => expect(emojiFromCode(code)).toBe(text));

describe("the search for emoji", () => {
  // Until this has finished, `emojiGroups` has nothing to search, and the `!` below would be
  // wrong.
  beforeAll(loadEmojiGroups);
  const find = (text: string, language: "ru" | "en" | "ko" = "ru") =>
    findEmoji(emojiGroups.get()!, text, language);

  // English words work in the other languages too; case and outer spaces don't count.
  it.each([
    ["Сердце ", "ru"],
    ["red heart", "ru"],
    ["red heart", "ko"],
    ["빨간색 하트", "ko"],
  ] as const)("finds the red heart by %j in %s", (text, language) =>
    expect(find(text, language)).toContain("2764_fe0f"),
  );

  it("stops where nobody looks any more, leaves out skin tones, and isn't one without a word", () => {
    expect(find("a", "en")).toHaveLength(120);
    expect(emojiGroups.get()!.flatMap(({ items }) => items)).toHaveLength(609);
    // Null means that nothing is being searched for, an empty list that nothing was found.
    expect([find("  "), find("нет такого")]).toEqual([null, []]);
  });
});

// Empty text is allowed because it takes a binding off. The family is one emoji though it is
// joined from several code points.
it.each([
  ["", true],
  ["❤️", true],
  ["👨‍👩‍👧", true],
  ["🔥🔥", false],
  ["да", false],
])("binds a custom emoji to %j: %s", (text, isOne) => expect(isBinding(text)).toBe(isOne));

// Null stands for a list that hasn't loaded: the remembered pack is kept on trust. Once the list
// is known, a missing pack gives way to the first, and an empty list to null.
it("opens the pack of the last time while it is there", () => {
  const packs = [{ id: "a" }, { id: "b" }] as StickerPack[];
  expect(resolveRememberedPack(null, "gone")).toBe("gone");
  expect(resolveRememberedPack(packs, "b")).toBe("b");
  expect(resolveRememberedPack(packs, "gone")).toBe("a");
  expect(resolveRememberedPack(packs, RECENT)).toBe(RECENT);
  expect(resolveRememberedPack([], "b")).toBeNull();
});

it("shows no packs that were asked for before they changed", async () => {
  let answer = (_packs: StickerPack[]) => {};
  vi.spyOn(api, "getMyStickerPacks").mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  // The reading starts before the change and is answered after it, so its list may name a pack
  // that is already deleted and must be thrown away.
  const loading = new PackShelf().reloadPackList();
  tellPacksChanged();
  answer([{ id: "deleted", name: "", kind: "sticker" }]);
  await loading;
  expect(stickerPickerCache.packs).toBeNull();
});

// A sound without `pack_mine` counts as the user's own; just an explicit false shuts it out. Those
// without a pack are gathered under "Разное".
it("offers the user's own sounds by pack, and only those to the search", () => {
  const sound = (name: string, fields: Partial<NotificationSound> = {}) => ({
    id: name,
    name,
    url: "",
    ...fields,
  });
  const sounds = [
    sound("Дзынь", { pack_name: "Стекло" }),
    sound("Гул"),
    sound("Чужой", { pack_name: "Чужие", pack_mine: false }),
    sound("Дзень", { pack_name: "Стекло", pack_mine: true }),
    sound("Дзэн", { pack_name: "18+", pack_adult: true }),
  ];
  const names = (withAdult: boolean) =>
    [...offeredPacks(sounds, withAdult)].map(([pack, held]) => `${pack}: ${held.map(({ name }) => name)}`);
  expect(names(false)).toEqual(["Стекло: Дзынь,Дзень", "Разное: Гул"]);
  expect(names(true)).toHaveLength(3);
  // Trimmed and in any case, " ДЗЕ " matches "Дзень" but neither "Дзынь" nor "Дзэн".
  expect(findSounds(sounds, " ДЗЕ ").map(({ name }) => name)).toEqual(["Дзень"]);
});

// In a window 400 wide, 390 and 200 both end at left 112, and 10 is moved in to 8. Downwards, 600
// gives 450, while 100 lacks the room above it and gives 8.
it.each([
  [
    { x: 390, y: 100 },
    { left: 112, top: 8 },
  ],
  [
    { x: 200, y: 600 },
    { left: 112, top: 450 },
  ],
  [
    { x: 10, y: 600 },
    { left: 8, top: 450 },
  ],
])("opens a pack's menu at %j within a narrow window", (at, place) =>
  expect(placeMenu(at, 400)).toEqual(place),
);
