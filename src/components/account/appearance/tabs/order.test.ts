/*
 * Pins down the pure order functions behind dragging, adding and hiding tabs, including their
 * edges.
 */
import { expect, it } from "vitest";
import type { NavTabId } from "@/server/api/records";
import { addTab, moveTab, slotAt, withHiddenWall } from "./order";

const order: NavTabId[] = ["music", "saved", "chat", "wall", "profile"];

it.each([
  [-20, 0],
  [29, 0],
  [30, 1],
  [500, 4],
])("a tab whose edge stands at %i px of 60 px wide places goes to place %i", (left, place) => {
  // The switch comes at half a place: 29 + 30 = 59 stays in place 0, 30 + 30 = 60 reaches place 1.
  expect(slotAt(left, 60, 5)).toBe(place);
});

it("moves a tab past the others", () => {
  expect(moveTab(order, "music", 4)).toEqual(["saved", "chat", "wall", "profile", "music"]);
  // The same array, not an equal one: the key handler compares by identity.
  expect(moveTab(order, "music", 0)).toBe(order);
});

it("adds a tab before one's own", () => {
  expect(addTab(["chat", "profile"], "music")).toEqual(["chat", "music", "profile"]);
  expect(addTab(["profile", "chat"], "music")).toEqual(["profile", "chat", "music"]);
});

it.each<[shown: NavTabId[], whole: NavTabId[]]>([
  [
    ["music", "chat", "saved", "profile"],
    ["music", "wall", "chat", "saved", "profile"],
  ],
  [
    ["saved", "music", "profile"],
    ["wall", "saved", "music", "profile"],
  ],
])("leaves the hidden Wall at its place among %j", (shown, whole) => {
  // In the second case chat, which stood before the Wall, is gone: 1 - 1 = 0, so the Wall comes
  // first.
  expect(withHiddenWall(shown, ["chat", "wall", "saved", "music", "profile"])).toEqual(whole);
});
