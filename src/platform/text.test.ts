/*
 * Limits that fall inside a character drop it whole: 2 + 4 units fit into 8, the flag's 4 more
 * don't.
 */
import { expect, it } from "vitest";
import { cutText } from "./text";

it.each([
  ["Подмигнуть", 8, "Подмигну"],
  ["👨‍👩‍👧‍👦", 8, ""],
  ["❤️👍🏽🇰🇷", 8, "❤️👍🏽"],
  ["e\u0301e\u0301", 3, "e\u0301"],
  ["👍🏽", 2, ""],
  ["✨", 8, "✨"],
])("%s, at most %i units", (text, most, cut) => expect(cutText(text, most)).toBe(cut));
