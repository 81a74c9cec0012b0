/*
 * Checks how a stored tab order is cleaned and which paths keep a tab lit.
 */
import { expect, it } from "vitest";
import { cleanNavTabs, isActiveTab } from "./tabs";

it.each([
  ["no list", { 0: "chat" }, null],
  ["nothing stored", null, null],
  ["an empty list", [], ["chat", "profile"]],
  ["repeats and strangers", ["music", "music", "wall", "radio", 7], ["music", "wall", "chat", "profile"]],
  ["a whole order", ["profile", "saved", "chat"], ["profile", "saved", "chat"]],
])("makes sense of a stored order: %s", (_, stored, order) => {
  // Unknown ids and repeats drop out, and a required tab is appended only where it is missing: "a
  // whole order" keeps its chat in third place.
  expect(cleanNavTabs(stored)).toEqual(order);
});

it("keeps a tab active on the pages below it", () => {
  const active = ["/music", "/music/12", "/musical", "/"].filter((path) =>
    isActiveTab({ to: "/music" }, path),
  );
  expect(active).toEqual(["/music", "/music/12"]);
});
