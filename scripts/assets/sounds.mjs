/**
 * Makes the client's own sounds in public/sounds: struck bars of soft wood, in one key. Needs the encoder "lame".
 */
import { spawnSync } from "node:child_process";

const RATE = 44_100;
const note = (/** @type {number} */ stepsFromA4) => 440 * 2 ** (stepsFromA4 / 12);

/** @typedef {{ at: number, step: number, loud: number, ring?: number, slide?: number }} Strike */

/** @param {number} seconds @param {Strike[]} strikes */
function play(seconds, strikes) {
  const samples = new Float64Array(Math.round(seconds * RATE));
  for (const { at, step, loud, ring = 0.35, slide = 0 } of strikes) {
    // a bar's overtones die much faster than its tone
    const tones = [
      [1, 1, ring],
      [3.93, 0.22, ring * 0.28],
      [9.5, 0.05, ring * 0.1],
    ];
    for (const [ratio, share, fade] of tones) {
      let phase = 0;
      for (let index = Math.round(at * RATE); index < samples.length; index += 1) {
        const time = index / RATE - at;
        phase += (2 * Math.PI * note(step + slide * Math.min(1, time / 0.09)) * ratio) / RATE;
        const attack = Math.min(1, time / 0.004);
        samples[index] += loud * share * attack * Math.exp(-time / fade) * Math.sin(phase);
      }
    }
  }
  // an echo of a small room, then a soft end
  const delay = Math.round(0.071 * RATE);
  for (let index = delay; index < samples.length; index += 1) samples[index] += 0.16 * samples[index - delay];
  const tail = Math.round(0.04 * RATE);
  for (let index = 0; index < tail; index += 1) samples[samples.length - 1 - index] *= index / tail;
  return samples;
}

/** @param {string} name @param {Float64Array} samples */
function write(name, samples) {
  const peak = samples.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
  const pcm = Buffer.alloc(samples.length * 2);
  samples.forEach((sample, index) => {
    pcm.writeInt16LE(Math.round((sample / peak) * 0.8 * 32_767), index * 2);
  });
  const words =
    "-r -s 44.1 --bitwidth 16 --signed --little-endian -m m -V 5 --noreplaygain -t --quiet -".split(" ");
  const { status, stderr } = spawnSync("lame", [...words, `public/sounds/${name}.mp3`], { input: pcm });
  if (status !== 0) throw new Error(`lame: ${stderr}`);
}

write(
  "receive",
  play(0.75, [
    { at: 0, step: 3, loud: 0.8, ring: 0.16 },
    { at: 0.09, step: 10, loud: 1, ring: 0.2 },
  ]),
);
write("send", play(0.24, [{ at: 0, step: -2, loud: 1, ring: 0.05, slide: 7 }]));

/** Rings for as long as the call does: two calm phrases and a rest. */
const phrase = [
  [0, -2],
  [0.18, 3],
  [0.36, 7],
  [0.54, 10],
  [0.9, 7],
  [1.08, 10],
];
write(
  "call",
  play(3.2, [
    ...phrase.map(([at, step]) => ({ at, step, loud: 0.9, ring: 0.3 })),
    ...phrase.slice(0, 4).map(([at, step]) => ({ at: at + 1.62, step: step + 2, loud: 0.7, ring: 0.3 })),
    { at: 0, step: -14, loud: 0.7, ring: 0.6 },
    { at: 1.62, step: -12, loud: 0.6, ring: 0.6 },
  ]),
);

/** A phrase that rings on: seconds, then [beat, steps from A4] of each strike. @param {number} beat @param {Array<[number, number]>} strikes */
const melody = (beat, strikes) => strikes.map(([at, step]) => ({ at: at * beat, step, loud: 1, ring: 0.42 }));

// two calls and a pause, so that one hears it through a wall and can still think
write(
  "ringtone-default",
  play(4.2, [
    ...melody(0.16, [
      [0, 3],
      [1, 7],
      [2, 10],
      [3, 15],
      [5, 12],
      [6, 10],
      [8, 3],
      [9, 7],
      [10, 10],
      [11, 17],
      [13, 15],
    ]),
    ...melody(0.16, [
      [0, -9],
      [8, -9],
    ]).map((strike) => ({ ...strike, loud: 0.5, ring: 0.9 })),
  ]),
);
// the bell of an old telephone: two quick bars in turn, twice
write(
  "ringtone-classic",
  play(
    4,
    [0, 0.65].flatMap((start) =>
      Array.from({ length: 12 }, (_, at) => ({
        at: start + at * 0.036,
        step: at % 2 ? 19 : 15,
        loud: 0.8,
        ring: 0.3,
      })),
    ),
  ),
);
