/*
 * Checks the overlap arithmetic alone, each row changing some measures of a phone without a
 * keyboard.
 */
import { expect, it } from "vitest";
import { type KeyboardMeasures, measureOverlap } from "./fallback";

const phone: KeyboardMeasures = { visible: 800, inner: 800, webView: -1, ime: -1, reported: 0, below: 0 };

// In the last row the keyboard's top is at 850 - 300 = 550, which leaves 800 - 550 = 250 covered.
it.each<[string, Partial<KeyboardMeasures>, number]>([
  ["no keyboard", {}, 0],
  ["the keyboard covers the page", { reported: 300 }, 300],
  ["part of it lies below the page", { reported: 300, below: 48 }, 252],
  ["the host made the page shorter already", { reported: 300, visible: 500 }, 0],
  ["the system knows better than the plugin", { reported: 300, ime: 280 }, 280],
  ["the view is taller than the window says", { reported: 300, webView: 850 }, 250],
])("when %s", (_, measures, overlap) => expect(measureOverlap({ ...phone, ...measures })).toBe(overlap));
