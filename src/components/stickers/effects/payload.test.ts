/*
 * Pins down which texts fit an effect and what a text or message turns into, mostly as tables of
 * input and expected payload.
 */
import { expect, it } from "vitest";
import { buildEffect, effectOfMessage, fitsEffectLimit } from "./payload";

it.each([
  ["x".repeat(100), true],
  [`  ${"я".repeat(100)}\n`, true],
  ["x".repeat(101), false],
  ["🔥".repeat(100), true], // two code units each
  [null, true],
])("%j fits: %s", (text, fits) => expect(fitsEffectLimit(text)).toBe(fits));

/**
 * Passed in every row, though only results with text keep it. In "  Бу! \n" it covers the three
 * characters from index 2, "Бу!", which holds only because the blanks in front stay.
 */
const bold = [{ type: "bold", offset: 2, length: 3 }];
it.each([
  ["burst", "Привет 👋🏽", { emoji: ["👋🏽"] }],
  ["burst", "🔥🔥 🇰🇷 🔥", { emoji: ["🔥", "🇰🇷"] }],
  ["rain", "😀😁😂🤣😃😄😅", { emoji: ["😀", "😁", "😂", "🤣", "😃", "😄"] }],
  ["rage", "ну 🔥 всё", { text: "ну 🔥 всё", entities: bold }],
  ["scream", "  Бу! \n", { text: "  Бу!", entities: bold }],
] as const)("%s of %j", (kind, text, shown) =>
  expect(buildEffect(kind, text, bold)).toEqual({ kind, ...shown }),
);

it("shows a sticker before any text, and nothing where there is nothing to show", () => {
  const sticker = { id: "a", file_url: "/media/a.tgs" };
  expect(effectOfMessage({ effect: "rage", sticker, content: "текст" })).toEqual({
    kind: "rage",
    sticker: "/media/a.tgs",
  });
  // In turn: no effect, an unknown one, nothing but blanks, and a text one character over the
  // limit.
  const none = [
    { effect: null, sticker },
    { effect: "confetti" as never, sticker },
    { effect: "burst" as const, content: " \n" },
    { effect: "burst" as const, content: "x".repeat(101), sticker: { id: "a", file_url: "" } },
  ];
  expect(none.map(effectOfMessage)).toEqual([null, null, null, null]);
});
