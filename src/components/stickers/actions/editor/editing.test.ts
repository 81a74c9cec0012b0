/*
 * Checks the rules for rewriting sentences and for merging a saved record, both as plain functions
 * without a page.
 */
import { expect, it } from "vitest";
import type { Action } from "@/server/api/records";
import { emptyAction, fillActionPhrases, takeSaved } from "./editing";

/**
 * Applies changes the way the sheet does, with the old action as the third argument, so that
 * automatic sentences can be recognised by the old verb.
 */
const write = (from: Action, changes: Partial<Action>, accusative = false) =>
  fillActionPhrases({ ...from, ...changes }, accusative, from);
const phrases = ({ phrase_ru_self, phrase_ru_you }: Action) => [phrase_ru_self, phrase_ru_you];

it("writes the sentences along with the verb, and leaves alone what was written by hand", () => {
  const wink = write(emptyAction, { verb: "подмигивает" });
  expect(phrases(wink)).toEqual(["Вы подмигиваете {whom}", "Вам подмигивает {who}"]);
  const hug = write(wink, { verb: "обнимает" }, true);
  expect(phrases(hug)).toEqual(["Вы обнимаете {whom}", "Вас обнимает {who}"]);
  // The sender's sentence matches no automatic form of "обнимает" and stays, while the addressee's
  // does match and follows the new verb.
  const own = write({ ...hug, phrase_ru_self: "Крепкие объятия для {whom}" }, { verb: "держит" });
  expect(phrases(own)).toEqual(["Крепкие объятия для {whom}", "Вам держит {who}"]);

  const solo = write(hug, { solo: true });
  expect(phrases(solo)).toEqual(["Вы обнимаете", ""]);
  expect(phrases(write(solo, { solo: false }, true))).toEqual(["Вы обнимаете {whom}", "Вас обнимает {who}"]);
  expect(phrases(write(hug, { verb: "" }))).toEqual(["", ""]);
});

it("takes what the server translated, but not over what was typed meanwhile", () => {
  const sent = { ...emptyAction, name: "Обнять", verb: "обнимает" };
  // Two fields differ from what was sent, `verb` and `name_ko`, and these must keep what is on
  // screen.
  const shown = { ...sent, verb: "обнимал", name_ko: "안기" };
  const saved = { ...sent, id: "a", order: 100, name_en: "Hug", name_ko: "안다" };
  expect(takeSaved(shown, sent, saved)).toEqual({ ...shown, id: "a", order: 100, name_en: "Hug" });
});
