/*
 * Checks that the script with more letters wins, with addresses and mentions left out.
 */
import { expect, it } from "vitest";
import { guessScriptLanguage } from "./script";

// “снег snow” ties at four letters each.
it.each([
  ["привет hello", "ru"],
  ["три hello", "en"],
  ["снег snow", "ru"],
  ["눈눈 да", "ko"],
  ["12:30, 5 + 5 🙂 …", ""],
  ["", ""],
  ["https://ovk.invalid/path @anna_k", ""],
  ["смотри https://ovk.invalid/a-very-long-address", "ru"],
])("takes “%s” for “%s”", (text, language) => {
  expect(guessScriptLanguage(text)).toBe(language);
});
