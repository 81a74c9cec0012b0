/*
 * Checks how flat ranges, which may overlap or be malformed, become a tree that covers the whole
 * text. Each case goes through rangesOf, which drops what can't be drawn, then nestRanges, and
 * write prints the tree with inclusive ends so that it can be compared as a string.
 */
import { expect, it } from "vitest";
import { nestRanges, rangesOf, type TextNode } from "./ranges";

/**
 * Each character is its own index, so a printed stretch such as 3-4 reads as positions directly.
 */
const text = "0123456789";
const url = "/media/emoji/0123abcd-0123-0123-0123-0123456789ab.webp";

/** "bold[0-2 italic[3-4]]" */
const write = (nodes: readonly TextNode[]): string =>
  nodes
    .map(({ start, end, range, children }) =>
      range ? `${range.type}[${write(children)}]` : `${start}-${end - 1}`,
    )
    .join(" ");

// Equal ranges keep the order they were given in, since the sort is stable: bold stays around
// spoiler.
it.each([
  ["no range", [], "0-9"],
  ["one that runs past the end", ["bold 8 9"], "0-7 bold[8-9]"],
  ["some that aren't there", ["bold 10 1", "bold -1 5", "bold 3 0", "dance 0 3", "bold NaN 2"], "0-9"],
  ["crossing ones", ["bold 0 5", "italic 3 5"], "bold[0-2 italic[3-4]] 5-9"],
  ["a longer one that comes later", ["italic 2 3", "bold 2 5"], "0-1 bold[italic[2-4] 5-6] 7-9"],
  ["twins", ["bold 0 9", "spoiler 0 9"], "bold[spoiler[0-8]] 9-9"],
  ["neighbours", ["bold 0 2", "italic 2 2", "code 4 1"], "bold[0-1] italic[2-3] code[4-4] 5-9"],
])("nests %s", (_, entities, nested) => {
  const given = entities.map((entity) => {
    const [type = "", offset, length] = entity.split(" ");
    return { type, offset: Number(offset), length: Number(length) };
  });
  expect(write(nestRanges(0, text.length, rangesOf(text, given, [])))).toBe(nested);
});

it("draws only the service's own emoji, and only people who are known", () => {
  const emoji = (address: string) => ({ type: "custom_emoji", offset: 0, length: 1, url: address });
  const mention = (id: string, offset: number) => ({ id, offset, length: 2 });
  // Both refused ranges vanish without a gap: positions 1-3 come out as one plain stretch.
  const ranges = rangesOf(
    text,
    [emoji(url), emoji("https://evil.example/x.png")],
    [mention("", 2), mention("7", 4)],
  );
  expect(write(nestRanges(0, text.length, ranges))).toBe("custom_emoji[0-0] 1-3 mention[4-5] 6-9");
});

it("takes a stranger's ten thousand ranges", () => {
  const long = "x".repeat(10_001);
  // Range i runs from i to 10001, so each lies inside the one before it, and only the depth limit
  // ends the recursion.
  const nested = Array.from({ length: 10_000 }, (_, i) => ({ type: "bold", offset: i, length: 10_001 - i }));
  const depthOf = (nodes: readonly TextNode[]): number =>
    Math.max(0, ...nodes.map(({ range, children }) => (range ? 1 + depthOf(children) : 0)));
  expect(depthOf(nestRanges(0, long.length, rangesOf(long, nested, null)))).toBeLessThan(20);
});
