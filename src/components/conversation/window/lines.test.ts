/*
 * Checks which line stands below the feed when several reasons apply at once: being blocked
 * outranks a read-only bot, and that outranks a request. Each case changes just the fields it
 * names in a direct chat that is otherwise open for writing.
 */
import { expect, it } from "vitest";
import { type Line, lineFor, type Situation } from "./lines";

const bot = { id: "b", username: "b", readonly_bot: true };

it.each<[Partial<Situation>, Line]>([
  [{}, "composer"],
  [{ kind: null }, "nothing"],
  [{ kind: "secret" }, "secret"],
  [{ kind: "secret", hasKey: true }, "composer"],
  [{ kind: "secret", isBlocked: true }, "blocked"],
  [{ isBlocked: true, isRequested: true, peer: bot }, "blocked"],
  [{ isRequested: true, peer: bot }, "readonly"],
  [{ isRequested: true }, "request"],
])("where %o there stands: %s", (fields, line) => {
  const usual: Situation = {
    kind: "direct",
    peer: null,
    isBlocked: false,
    isRequested: false,
    hasKey: false,
  };
  expect(lineFor({ ...usual, ...fields })).toBe(line);
});
