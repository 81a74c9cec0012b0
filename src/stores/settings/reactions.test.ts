/*
 * Checks that a label is found by key in either list, else falls back to the emoji, then to empty
 * text.
 */
import { expect, it } from "vitest";
import { reactionLabel } from ".";

it.each([
  [{ key: "🔥", emoji: "🔥" }, "Огонь"],
  [{ key: "⭐", emoji: "⭐" }, "Интересно"],
  [{ key: "ce:12", emoji: "🦊" }, "🦊"],
  [{ key: "ce:12" } as never, ""],
])("names the reaction %j %j", (pick, label) => expect(reactionLabel(pick)).toBe(label));
