/*
 * Checks that anything but a six-digit hex colour gives the default.
 */
import { expect, it } from "vitest";
import { auraColor } from ".";

it.each([
  ["#A1B2C3", "#A1B2C3"],
  ["  ", "#35d07f"],
  [null, "#35d07f"],
  ["red; background: url(x)", "#35d07f"],
])("draws the aura %j in %s", (color, drawn) => expect(auraColor(color)).toBe(drawn));
