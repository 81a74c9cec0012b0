/*
 * Checks against a real document and localStorage that the stored animation choice, the motion
 * switch, the root element's data attributes and the raised events stay in step.
 */
import { beforeEach, expect, it } from "vitest";
import { on } from "@/platform/events";
import { getNavAnimation, setMotionEnabled, setNavAnimation } from ".";

const attributes = () => {
  const { nav, motion, screens } = document.documentElement.dataset;
  return [nav, motion, screens];
};

beforeEach(() => localStorage.clear());

// An unknown mode such as "spin" counts as none stored, so the old key decides: "1" gives "slide",
// anything else "classic".
it.each([
  [{}, "classic"],
  [{ "velk:navanim": "lift" }, "lift"],
  [{ "velk:navanim": "spin" }, "classic"],
  [{ "velk:navanim": "spin", "velk:navslide": "1" }, "slide"],
])("reads %j as %s", (stored, mode) => {
  for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value);
  expect(getNavAnimation()).toBe(mode);
});

it("tells the page and whoever listens", () => {
  const heard: string[] = [];
  const undo = [
    on("velk:motion", () => heard.push("motion")),
    on("velk:navanim", () => heard.push("navanim")),
  ];
  setNavAnimation("sheet");
  expect(attributes()).toEqual(["sheet", "on", "sheet"]);
  setMotionEnabled(false);
  // Switching motion off hides the choice from data-nav, while data-screens keeps it.
  expect(attributes()).toEqual(["off", "off", "sheet"]);
  localStorage.setItem("velk:navslide", "1");
  setNavAnimation("classic");
  expect(attributes()).toEqual(["off", "off", "classic"]);
  setMotionEnabled(true);
  expect(attributes()).toEqual(["classic", "on", "classic"]);
  // Choosing "classic" has removed both animation keys.
  expect(Object.keys(localStorage)).toEqual(["velk:motion"]);
  // A switch change raises motion, then navanim; a choice raises navanim alone: 1 + 2 + 1 + 2 = 6.
  expect(heard).toEqual(["navanim", "motion", "navanim", "navanim", "motion", "navanim"]);
  for (const end of undo) end();
});
