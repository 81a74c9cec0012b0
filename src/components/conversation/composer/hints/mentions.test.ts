/*
 * Checks which people a half-typed mention offers and in what order, then where the chosen name
 * and the caret end up.
 */
import { expect, it } from "vitest";
import { findMentionHint, insertMention } from "./mentions";

const members = ["hanna", "Anna", "boris", "", "Лена О."].map((username) => ({ id: username, username }));
const offered = (typed: string) => {
  const hint = findMentionHint(typed.replace("^", ""), typed.indexOf("^"), members);
  return hint?.people.map(({ username }) => username).join(" ");
};

it.each([
  ["@^", "hanna Anna boris Лена О."],
  ["да, @AN^", "Anna hanna"],
  ["да, @a^n и", "Anna hanna"],
  ["@лен^", "Лена О."],
  ["@nobody^", undefined],
  ["mail@an^", undefined],
  ["@an ^", undefined],
  [`@${"a".repeat(33)}^`, undefined],
])("offers for %s: %s", (typed, people) => expect(offered(typed)).toBe(people));

it("puts the name in place of what was typed of it, with one blank behind it", () => {
  const text = "да, @an и";
  const hint = findMentionHint(text, 7, members)!;
  expect(insertMention(text, hint, "Anna")).toEqual({ text: "да, @Anna и", caret: 10 });
});
