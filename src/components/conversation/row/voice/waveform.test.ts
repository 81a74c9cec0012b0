/*
 * Checks with small tables how samples become bar heights and which speed follows a tap.
 */
import { expect, it } from "vitest";
import { nextVoiceSpeed } from "./SpeedButton";
import { peaksOf } from "./waveform";

it.each<[string, number[], number[]]>([
  ["the loudest is 1", [0.1, -0.2, 0.4, 0.1, 0, 0.1], [0.5, 1, 0.25]],
  ["silence stays silent", [0, 0, 0, 0, 0, 0], [0, 0, 0]],
  ["a short one ends early", [0.5, 0.5], [1, 1, 0]],
  ["what is left over at the end doesn't count", [0.5, 0.5, 0.5, 1], [1, 1, 1]],
])("%s", (_, samples, peaks) => {
  // In the first row six samples make blocks of two with peaks 0.2, 0.4 and 0.1; divided by 0.4
  // they give 0.5, 1 and 0.25. Rounding hides Float32 error.
  expect(peaksOf(new Float32Array(samples), 3).map((peak) => Math.round(peak * 100) / 100)).toEqual(peaks);
});

it.each([
  [1, 1.5],
  [2, 0.5],
  [0.5, 1],
  [0.75, 1],
])("after %s× comes %s×", (speed, next) => expect(nextVoiceSpeed(speed)).toBe(next));
