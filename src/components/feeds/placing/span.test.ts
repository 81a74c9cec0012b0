/*
 * Checks how the range of drawn cards moves when a feed changes, by writing feeds as strings: one
 * letter is one card, and a slice of the string is what is drawn.
 */
import { expect, it } from "vitest";
import { keepSpan } from "./span";

/**
 * "abc" gives three groups, each with its letter as id and sole key.
 */
const cards = (names: string) => [...names].map((id) => ({ id, keys: [id] }));

/** The drawn cards before and after the feed has changed, "c-f" being all from c to f. */
it.each<[string, string, string, string, boolean, string]>([
  ["follows what is new at the end", "abcdef", "cdef", "abcdefgh", true, "cdefgh"],
  ["keeps what is read when older ones come", "cdef", "cdef", "abcdef", false, "cdef"],
  ["draws a few new ones below it", "abcdef", "cdef", "abcdefg", false, "cdefg"],
  ["leaves many new ones until they are near", "abcd", "bcd", "abcdefghijklmnop", false, "bcd"],
  ["draws nothing that stood below the drawn ones", "abcdef", "bcd", "abcdefg", false, "bcd"],
  ["closes up when the first and the last drawn go", "abcdef", "bcde", "acdf", false, "cd"],
  ["begins anew at the end when none of them is left", "abc", "abc", "defghijklmnop", false, "ijklmnop"],
])("%s", (_, before, drawn, after, isAtEnd, expected) => {
  // Drawn "cdef" in "abcdef" gives from 2 and to 6.
  const from = before.indexOf(drawn);
  const next = keepSpan({ from, to: from + drawn.length }, cards(before), cards(after), isAtEnd);
  expect(after.slice(next.from, next.to)).toBe(expected);
});
