/*
 * Checks that custom emoji ranges follow their characters when a text is typed in, replaced,
 * covered or trimmed. Cases are written with the emoji in brackets: `read` turns them into a text
 * and ranges, the tested function moves the ranges, and `show` writes the brackets back for
 * comparison.
 */
import { expect, it } from "vitest";
import { coverRange, insertIntoRanges, moveRanges, trimmedEmojiRanges } from "./emoji-ranges";

/** Writes a text with its custom emoji in brackets, so that a case can be read. */
const read = (marked: string) => {
  // The group in the split pattern keeps the bracketed pieces: "a[❤]b" becomes "a", "[❤]", "b". An
  // offset is the length of the text gathered so far.
  const ranges = [];
  let text = "";
  for (const piece of marked.split(/(\[[^\]]*\])/)) {
    const emoji = piece.startsWith("[") ? piece.slice(1, -1) : "";
    if (emoji) ranges.push({ offset: text.length, length: emoji.length, emoji_id: emoji, url: "" });
    text += emoji || piece;
  }
  return { text, ranges };
};
/**
 * Goes from the last range to the first, so added brackets do not shift the offsets still to be
 * used.
 */
const show = (text: string, ranges: ReadonlyArray<{ offset: number; length: number }>) =>
  [...ranges]
    .sort((a, b) => b.offset - a.offset)
    .reduce(
      (shown, { offset, length }) =>
        `${shown.slice(0, offset)}[${shown.slice(offset, offset + length)}]${shown.slice(offset + length)}`,
      text,
    );

// "❤❤^" and "❤^❤" are the same text; only the caret tells which heart is new.
it.each([
  // the caret is "^" in the new text
  ["typed before", "a[❤]b", "xy^a❤b", "xya[❤]b"],
  ["typed behind", "[❤]", "❤!^", "[❤]!"],
  ["the same emoji typed behind", "[❤]", "❤❤^", "[❤]❤"],
  ["the same emoji typed before", "[❤]", "❤^❤", "❤[❤]"],
  ["the last of two taken away", "[❤][❤]", "❤^", "[❤]"],
  ["a selection around it replaced", "a[😀]bc", "x^c", "xc"],
  ["half of it taken away", "[👍🏽]!", "👍^!", "👍!"],
  ["cut in two", "[👍🏽]", "👍 ^🏽", "👍 🏽"],
  ["all gone", "a[❤]", "^", ""],
])("keeps a custom emoji on its characters: %s", (_, before, typed, after) => {
  const old = read(before);
  const text = typed.replace("^", "");
  expect(show(text, moveRanges(old.ranges, old.text, text, typed.indexOf("^")))).toBe(after);
});

it("finds the edit without a caret too, for a text that the program set", () => {
  // The common start and end leave "and" replaced by "or else", four characters more, so the flame
  // moves from 10 to 14.
  const old = read("see [❤] and [🔥]");
  const text = "see ❤ or else 🔥";
  expect(show(text, moveRanges(old.ranges, old.text, text))).toBe("see [❤] or else [🔥]");
});

it("puts an emoji in place of a selection and over one that stands there", () => {
  const { text, ranges } = read("a[❤]bc[🔥]");
  const custom = { id: "cat", url: "/cat" };
  const next = insertIntoRanges(ranges, { start: 2, end: 3 }, "😺", custom);
  expect(show("a❤😺c🔥", next)).toBe("a[❤][😺]c[🔥]");
  const covered = coverRange(ranges, { offset: 1, length: 1 }, custom);
  expect(show(text, covered)).toBe("a[❤]bc[🔥]");
  // The brackets look the same before and after covering; only the ids show that "cat" took the
  // heart's place, at the end of the list.
  expect(covered.map(({ emoji_id }) => emoji_id)).toEqual(["🔥", "cat"]);
});

it("counts from the first letter once the blanks around a text are gone", () => {
  // The heart moves from 2 to 0. The range on the last blank would end at 4, past the trimmed
  // length of 3, and is dropped.
  const { text, ranges } = read("  [❤] x[ ]");
  expect(show(text.trim(), trimmedEmojiRanges(text, ranges))).toBe("[❤] x");
});
