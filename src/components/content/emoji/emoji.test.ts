/*
 * Checks emoji lookup, the detection of messages drawn large, and the picker's table, all without
 * rendering.
 */
import { expect, it } from "vitest";
import { detectBigEmoji, emojiAssetCode, loadNotoPicker, NOTO_EMOJI_CODES } from ".";

it.each([
  ["❤", "2764_fe0f"],
  ["❤️", "2764_fe0f"],
  ["👍️", "1f44d"],
  ["👍🏻", "1f44d_1f3fb"],
  ["🇰🇷", null],
  ["®", null],
])("finds %s under %s", (emoji, code) => expect(emojiAssetCode(emoji)).toBe(code));

// Up to three emoji count. In the last row two emoji of 2 UTF-16 units each and 77 spaces make 81,
// one over the limit of 80.
it.each([
  [" 😀 ❤️ 🇰🇷", ["😀", "❤️", "🇰🇷"]],
  ["❤️‍🔥👍🏿", ["❤️‍🔥", "👍🏿"]],
  ["😀😀😀😀", null],
  ["😀a", null],
  ["®", null],
  ["1", null],
  [`😀${" ".repeat(77)}😀`, null],
])("takes %j for a message of %j", (text, emoji) => expect(detectBigEmoji(text)).toEqual(emoji));

it("offers every emoji that has pictures, and no other", async () => {
  const groups = await loadNotoPicker();
  const rows = groups.flatMap(({ items }) => items);
  expect(new Set(rows.map(([code]) => code))).toEqual(NOTO_EMOJI_CODES);
  // Comparing sets hides duplicates, so the number of rows is checked as well.
  expect(rows).toHaveLength(879);
  for (const row of rows) {
    const words = row.slice(1).join("\n");
    expect(words).toBe(words.toLowerCase());
    expect(words).toMatch(/^[^|;]{2,}\n[^|;]{2,}\n[^|;]{2,}$/);
  }
  const find = (code: string) => rows.find((row) => row[0] === code);
  expect(find("1f600")?.[2]).toMatch(/^grinning face cheerful /);
  expect(find("1f44b_1f3fd")?.[1]).toMatch(/^машет рукой: средний тон кожи /);
  expect(find("1f44b_1f3fd")?.[3]).toMatch(/: 갈색 피부 /);
});
