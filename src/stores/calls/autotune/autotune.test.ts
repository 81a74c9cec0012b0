/*
 * Feeds made-up voices and noise through the effect block by block and checks the result by ear,
 * so to speak: the pitch of the output is measured with the same kind of finder that the effect
 * uses. Hissing is compared sample by sample instead.
 */
import { expect, it } from "vitest";
import { Autotune } from "./Autotune";
import { PitchFinder } from "./pitch";

const RATE = 48_000;
const BLOCK = 128;

/** Sends a voice of this pitch through the effect, and measures what comes out at the end. */
function sing(hzAt: (second: number) => number, seconds: number, autotune = new Autotune(RATE)): number {
  const heard = new PitchFinder(RATE);
  const output = new Float32Array(BLOCK);
  let phase = 0;
  for (let start = 0; start < seconds * RATE; start += BLOCK) {
    const input = Float32Array.from({ length: BLOCK }, (_, i) => {
      // The phase is summed up rather than computed from the time, so a gliding pitch makes no
      // jumps in the wave.
      phase += (2 * Math.PI * hzAt((start + i) / RATE)) / RATE;
      return 0.3 * Math.sin(phase) + 0.1 * Math.sin(2 * phase);
    });
    autotune.process(input, output);
    for (const sample of output) heard.hear(sample);
  }
  return heard.find();
}

// 455 Hz is about 0.58 semitones above 440, so it rounds up to the next note; 445 and 430 lie
// within half a semitone.
it.each([
  [445, 440],
  [430, 440],
  [455, 466.2], // nearer to the next note
  [98, 98],
])("sings %d Hz as %d Hz", (given, note) => {
  const hz = sing(() => given, 1);
  expect(Math.abs(12 * Math.log2(hz / note))).toBeLessThan(0.12);
});

it("stays on its note until the voice is well beyond it", () => {
  // Glides up during the first second, then holds for half a second so that the end is steady.
  const risen = (semitones: number) =>
    sing((second) => 440 * 2 ** ((semitones * Math.min(1, second)) / 12), 1.5);
  // 0.6 is inside the hold of 0.65 semitones, 0.75 beyond it. A precision of -1 allows 5 Hz either
  // way.
  expect(risen(0.6)).toBeCloseTo(440, -1);
  expect(risen(0.75)).toBeCloseTo(466, -1);
});

it("lets pauses and hissing pass as they are, a little later", () => {
  const autotune = new Autotune(RATE);
  let seed = 1;
  const noise = Float32Array.from({ length: RATE / 2 }, () => {
    // A fixed seed gives the same noise on each run.
    seed = (seed * 16_807) % 2_147_483_647;
    return (seed / 2_147_483_647 - 0.5) * 0.004;
  });
  const given = new Float32Array(noise.length);
  for (let start = 0; start + BLOCK <= noise.length; start += BLOCK) {
    autotune.process(noise.subarray(start, start + BLOCK), given.subarray(start, start + BLOCK));
  }
  // True when 500 samples in a row come back unchanged this many samples later.
  const heard = (delay: number) =>
    noise.subarray(10_000, 10_500).every((sample, i) => Math.abs(sample - given[10_000 + delay + i]!) < 1e-6);
  // pieces are taken up to half a period beside the place where they are laid
  expect(Array.from({ length: 240 }, (_, i) => 1856 - 120 + i).filter(heard)).toHaveLength(1);
});
