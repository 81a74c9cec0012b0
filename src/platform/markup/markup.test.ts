/*
 * Checks markup in both directions: typed marks become text and entities, entities become marks
 * again, and custom emoji keep their places through parsing, editing and translation. Previews and
 * the letter effects follow, which must give fixed results. Offsets count UTF-16 units, so a cat
 * is two long; `told` shortens entities to type, offset and length for comparison.
 */
import { expect, it } from "vitest";
import type { TextEntity } from "@/server/api/records";
import {
  customEmojiAtParts,
  entitiesToMarkup,
  hashText,
  isCustomEmojiUrl,
  parseMarkup,
  parseMarkupKeepingEntities,
  plainTextPreview,
  remapCustomEmojiEntities,
  scrambleWords,
  seededRandom,
  toggleMarkInSelection,
  zalgoText,
} from ".";

/** "bold 0+4" */
const told = (entities: readonly TextEntity[]) =>
  entities.map(({ type, offset, length }) => `${type} ${offset}+${length}`).join(", ");

// In "**a**b**" the nearest closing mark wins and the last stays text. "```" without a partner
// leaves two accents as text, and the third pairs with the next one. A fenced block loses one line
// break at either end. Marks in an address stay text at the start or after a blank, but not after
// a bracket. Beside a blank "**" neither opens nor closes, while code may hold outer blanks.
it.each([
  ["**word**", "word", "bold 0+4"],
  ["** ** ****", "** ** ****", ""],
  ["**a__b__**", "ab", "bold 0+2, italic 1+1"],
  ["**a**b**", "ab**", "bold 0+1"],
  ["`a**b**`", "a**b**", "code 0+6"],
  ["```\n\nx\n```", "\nx", "pre 0+2"],
  ["``` и `код`", "`` и код`", "code 2+3"],
  ["https://a.b/__x__ __y__", "https://a.b/__x__ y", "italic 18+1"],
  ["(https://a.b/__x__", "(https://a.b/x", "italic 13+1"],
  ["**https://a.b/x** HTTP://a.b/++c++", "https://a.b/x HTTP://a.b/++c++", "bold 0+13"],
  ["C++ и C++ 2 ** 3 ** 2", "C++ и C++ 2 ** 3 ** 2", ""],
  ["a || b, **c ** d**, ` e `", "a || b, c ** d,  e ", "bold 8+6, code 16+3"],
])("reads the marks of %j", (source, text, entities) => {
  const parsed = parseMarkup(source);
  expect([parsed.text, told(parsed.entities)]).toEqual([text, entities]);
});

it("reads ten thousand marks without getting stuck", () => {
  const marks = ["**", "__", "++", "~~", "||", "%%", "^^"];
  // Seven kinds of mark in turn, so the partner of an opening mark is never the next one.
  const nested = Array.from({ length: 10_000 }, (_, i) => marks[i % 7]).join("a");
  const started = performance.now();
  expect(parseMarkup(nested).text.length).toBeGreaterThan(10_000);
  expect(parseMarkup("**".repeat(10_000)).entities).toEqual([]);
  // A wide limit: it is meant to catch work that grows out of hand with the number of marks, not a
  // slow machine.
  expect(performance.now() - started).toBeLessThan(5000);
});

/**
 * The id carries the offset in the source, so a result shows which emoji it came from.
 */
const emoji = (offset: number, length = 2) => ({ offset, length, emoji_id: `id${offset}`, url: "u" });

it("keeps custom emoji whole, whatever marks and private characters stand around them", () => {
  const source = "\uE000**🐱** `**` 🐶";
  // The emoji at 4 overlaps the cat at 3, and 50 lies behind the end; both are dropped, and the
  // others come out in order of place. The dog moves from 13 to 7, as six characters of marks
  // before it are gone.
  const { text, entities } = parseMarkupKeepingEntities(source, [emoji(13), emoji(3), emoji(4), emoji(50)]);
  expect(text).toBe("\uE000🐱 ** 🐶");
  expect(told(entities)).toBe("bold 1+2, code 4+2, custom_emoji 1+2, custom_emoji 7+2");
  expect(entities.at(-1)).toMatchObject({ emoji_id: "id13", url: "u" });
});

it("writes the marks back for editing, the inner ones inside", () => {
  const source = "**a**__bc__ **__d__ 🐱**";
  const sent = parseMarkupKeepingEntities(source, [emoji(20)]);
  expect(entitiesToMarkup(sent.text, sent.entities)).toEqual({ markup: source, custom: [emoji(20)] });
  // older messages hold marks around blanks
  const wide = [{ type: "bold", offset: 1, length: 3 }];
  // The bold range covers " 3 " with its blanks; the marks go to the digit alone.
  expect(entitiesToMarkup("2 3 2", wide).markup).toBe("2 **3** 2");
  const twoBold = [0, 1].map((offset) => ({ type: "bold", offset, length: 1 }));
  expect(entitiesToMarkup("ab", twoBold).markup).toBe("**a****b**");
  // A range that runs past the text is left out, not shortened.
  expect(entitiesToMarkup("ab", [{ type: "bold", offset: 1, length: 9 }]).markup).toBe("ab");
});

it("puts a mark around the selected words and takes it away again", () => {
  // The selection includes a blank on both sides, which stays outside the marks.
  const marked = toggleMarkInSelection("a word b", 1, 7, "bold");
  expect(marked).toEqual({ value: "a **word** b", start: 4, end: 8 });
  expect(toggleMarkInSelection(marked.value, 4, 8, "bold")).toEqual({ value: "a word b", start: 2, end: 6 });
  // Here the marks lie inside the selection, in the line before outside it; both ways lead to the
  // same result.
  expect(toggleMarkInSelection(marked.value, 2, 10, "bold")).toEqual({ value: "a word b", start: 2, end: 6 });
  expect(toggleMarkInSelection("a  b", 1, 3, "code")).toEqual({ value: "a  b", start: 1, end: 3 });
});

const url = "/media/emoji/0123abcd-0123-0123-0123-0123456789ab.webp";
const custom = (offset: number): TextEntity => ({ type: "custom_emoji", offset, length: 2, url });

it("finds custom emoji again in a translation and among the parts of a text", () => {
  const entities = [custom(7), { type: "bold", offset: 0, length: 2 }];
  // The entity belongs to the second cat, so it must land on the second one at 7, not on the first
  // at 5.
  expect(told(remapCustomEmojiEntities("🐱 мур 🐱", entities, "purr 🐱🐱"))).toBe("custom_emoji 7+2");
  // The only cat left counts as the first, which was a plain one, so the custom emoji is given up.
  expect(remapCustomEmojiEntities("🐱 мур 🐱", entities, "purr 🐱")).toEqual([]);
  expect(customEmojiAtParts("🐱 🐱", ["🐱", "🐱", "🐶"], [custom(3)])).toEqual([null, custom(3), null]);
});

// "../a" is as long as the "0123" it replaces, so the length still fits and the characters alone
// cause the refusal.
it.each([
  [url, true],
  [url.replace("webp", "webm"), true],
  [url.replace("webp", "svg"), false],
  [`https://evil.example${url}`, false],
  [url.replace("0123", "../a"), false],
  [undefined, false],
])("takes %j for a custom emoji: %s", (path, isIt) => expect(isCustomEmojiUrl(path)).toBe(isIt));

it("never shows in a preview what a spoiler hides", () => {
  // The spoiler reaches one past the end of the text, yet only the eight letters that exist are
  // covered.
  const spoiler = { type: "spoiler", offset: 3, length: 9 };
  expect(plainTextPreview("он садовник", [spoiler])).toBe("он ░░░░░░░░");
  const scramble = { type: "scramble", offset: 0, length: 11 };
  // Scrambling the whole text may turn "он" round, but must not bring hidden letters out from
  // under the blocks.
  expect(plainTextPreview("он садовник", [spoiler, scramble])).toMatch(/^(он|но) ░{8}$/);
});

it("makes the same letters on every device", () => {
  // Fixed numbers, because a change in the hash or the generator would show other letters for the
  // same text.
  expect([hashText("abc"), hashText("")]).toEqual([440920331, 2166136261]);
  const draw = seededRandom(1);
  expect([draw(), draw(), draw()].map((n) => n.toFixed(10))).toEqual([
    "0.6270739406",
    "0.0027357212",
    "0.5274470400",
  ]);
  const text = "я, ааа! Приве́т 𝒳𝒴𝒵 дом-дом";
  const scrambled = scrambleWords(text, 7);
  expect(scrambled).not.toBe(text);
  // One letter, or three equal ones, cannot change. The accent stays behind the fifth letter while
  // the letters before it trade places.
  expect(scrambled).toMatch(/^я, ааа! [Привет]{5}\u0301т /u);
  // Spreading compares whole characters, so a split surrogate pair would show up as a difference.
  expect([...scrambled].sort()).toEqual([...text].sort());
  expect(zalgoText("a b", 5).replace(/[\u0300-\u036f]/g, "")).toBe("a b");
  // A letter gets two to eight combining marks, the blank none.
  expect(zalgoText("a b", 5)).toMatch(/^a[\u0300-\u036f]{2,8} b[\u0300-\u036f]{2,8}$/);
});
