/*
 * Checks how saved auras are normalised, freed of duplicates and limited in number.
 */
import { expect, it } from "vitest";
import { cleanPresets, withPreset } from "./presets";

const aura = (color: string, text = "") => ({ color, text });

it("puts a saved aura first, once, and in the form that the server takes", () => {
  // After cleaning, the second entry equals the new aura and is dropped. The third gets the
  // default colour too, but stays because its caption, cut from 61 letters to 60, differs.
  const older = [aura("#FF2D2D"), aura("#35D07F ", "на даче"), aura("", "я".repeat(61))];
  expect(withPreset(older, aura(" #35D07F", " на даче "))).toEqual([
    aura("#35d07f", "на даче"),
    aura("#ff2d2d"),
    aura("#35d07f", "я".repeat(60)),
  ]);
  expect(withPreset([], aura("", "без цвета"))).toEqual([aura("#35d07f", "без цвета")]);
});

it("keeps the newest twelve", () => {
  // Captions run from "0" to "11"; the new aura makes thirteen, so "11" falls off.
  const many = Array.from({ length: 12 }, (_, n) => aura("#ff2d2d", String(n)));
  const kept = withPreset(many, aura("#ffffff"));
  expect([kept.length, kept[0], kept.at(-1)?.text]).toEqual([12, aura("#ffffff"), "10"]);
  expect(cleanPresets(null)).toEqual([]);
});
