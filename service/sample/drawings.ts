import { drawPng } from "../pictures";

export interface Look {
  skin: string;
  hair: string;
  top: string;
  /** Two tones of the wall behind. */
  wall: [string, string];
  style: "short" | "long" | "bun" | "curls" | "bald" | "bob";
  extra?: "glasses" | "beard";
}

const HAIR_BEHIND: Partial<Record<Look["style"], string>> = {
  long: '<path d="M26 46c0-20 10-30 22-30s22 10 22 30v30H26z"/>',
  bob: '<path d="M27 44c0-18 9-27 21-27s21 9 21 27v16H27z"/>',
  curls:
    '<circle cx="32" cy="34" r="11"/><circle cx="64" cy="34" r="11"/><circle cx="48" cy="24" r="13"/><circle cx="28" cy="48" r="9"/><circle cx="68" cy="48" r="9"/>',
  bun: '<circle cx="48" cy="15" r="8"/>',
};
const FRINGE = '<path d="M31 42c0-14 7-21 17-21s17 7 17 21c-4-9-9-12-17-12s-13 3-17 12z"/>';

/** A flat portrait, so that lists of people look like people. */
export function drawPortrait({ skin, hair, top, wall, style, extra }: Look): string {
  const glasses =
    '<g fill="none" stroke="#2b2b33" stroke-width="1.6"><circle cx="41" cy="45" r="5"/><circle cx="55" cy="45" r="5"/><path d="M46 45h4"/></g>';
  const beard = `<path fill="${hair}" d="M33 47c0 16 6 22 15 22s15-6 15-22c-3 7-8 9-15 9s-12-2-15-9z"/>`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="256" height="256">
<defs><linearGradient id="w" x2="1" y2="1"><stop stop-color="${wall[0]}"/><stop offset="1" stop-color="${wall[1]}"/></linearGradient></defs>
<path fill="url(#w)" d="M0 0h96v96H0z"/>
<g fill="${hair}">${HAIR_BEHIND[style] ?? ""}</g>
<path fill="${top}" d="M12 96c2-20 16-27 36-27s34 7 36 27z"/>
<path fill="${skin}" d="M41 58h14v14c-3 4-11 4-14 0z"/>
<ellipse cx="48" cy="45" rx="16.5" ry="19" fill="${skin}"/>
${extra === "beard" ? beard : ""}
<g fill="${hair}">${style === "bald" ? "" : FRINGE}</g>
<g fill="#2b2b33"><circle cx="41.5" cy="45" r="1.7"/><circle cx="54.5" cy="45" r="1.7"/></g>
<path d="M43 54.5c3 3 7 3 10 0" fill="none" stroke="#8a4a3c" stroke-width="1.7" stroke-linecap="round"/>
${extra === "glasses" ? glasses : ""}
</svg>`;
}

type Colour = readonly [number, number, number];
const mix = (from: Colour, to: Colour, share: number): Colour => [
  from[0] + (to[0] - from[0]) * share,
  from[1] + (to[1] - from[1]) * share,
  from[2] + (to[2] - from[2]) * share,
];
/** 0 to 1 between two borders: edges without steps. */
const ramp = (value: number, from: number, to: number): number =>
  Math.min(1, Math.max(0, (value - from) / (to - from)));

export const PHOTO = { width: 540, height: 360 };

interface Scene {
  sky: [Colour, Colour];
  sun: { x: number; y: number; size: number; colour: Colour };
  /** From the farthest to the nearest ridge: its height and colour. */
  ridges: Array<{ at: number; swing: number; wave: number; colour: Colour }>;
}

const SCENES = {
  sunset: {
    sky: [
      [64, 60, 112],
      [255, 178, 122],
    ],
    sun: { x: 0.68, y: 0.52, size: 0.07, colour: [255, 236, 190] },
    ridges: [
      { at: 0.6, swing: 0.05, wave: 1.3, colour: [150, 96, 120] },
      { at: 0.7, swing: 0.04, wave: 2.1, colour: [92, 66, 96] },
      { at: 0.84, swing: 0.03, wave: 3.4, colour: [42, 38, 62] },
    ],
  },
  morning: {
    sky: [
      [122, 186, 230],
      [238, 246, 240],
    ],
    sun: { x: 0.24, y: 0.28, size: 0.06, colour: [255, 250, 220] },
    ridges: [
      { at: 0.56, swing: 0.06, wave: 1.1, colour: [150, 190, 190] },
      { at: 0.68, swing: 0.05, wave: 1.9, colour: [104, 160, 122] },
      { at: 0.82, swing: 0.03, wave: 2.6, colour: [66, 118, 78] },
    ],
  },
  sea: {
    sky: [
      [70, 130, 196],
      [214, 232, 240],
    ],
    sun: { x: 0.5, y: 0.3, size: 0.05, colour: [255, 255, 240] },
    ridges: [
      { at: 0.55, swing: 0.002, wave: 9, colour: [52, 128, 160] },
      { at: 0.72, swing: 0.012, wave: 4, colour: [34, 98, 134] },
      { at: 0.88, swing: 0.02, wave: 2, colour: [222, 200, 160] },
    ],
  },
} satisfies Record<string, Scene>;

export type SceneName = keyof typeof SCENES;

/** A landscape in place of a holiday photo. */
export function drawPhoto(name: SceneName): Buffer {
  const { width, height } = PHOTO;
  const { sky, sun, ridges }: Scene = SCENES[name];
  const edge = 1.5 / height;
  const tops = ridges.map(({ at, swing, wave }) =>
    Array.from({ length: width }, (_, x) => {
      const angle = (x / width) * Math.PI * 2 * wave;
      return at + swing * (Math.sin(angle) + 0.45 * Math.sin(angle * 2.3 + 1) + 0.2 * Math.sin(angle * 5.1));
    }),
  );
  return drawPng(width, height, (x, y) => {
    const down = y / height;
    const away = Math.hypot(x / width - sun.x, (down - sun.y) * (height / width));
    let colour = mix(sky[0], sky[1], ramp(down, 0, 0.62));
    colour = mix(colour, sun.colour, 0.55 * ramp(away, sun.size * 5, sun.size) ** 2);
    colour = mix(colour, sun.colour, ramp(away, sun.size + 0.003, sun.size));
    for (const [i, ridge] of ridges.entries()) {
      const top = tops[i]?.[x] ?? 1;
      const shade = mix(
        ridge.colour,
        [ridge.colour[0] * 0.7, ridge.colour[1] * 0.7, ridge.colour[2] * 0.75],
        down,
      );
      colour = mix(colour, shade, ramp(down, top, top + edge));
    }
    return colour;
  });
}

const RATE = 8000;

/** Somebody humming a tune, as a sound file: a voice message that can be played and drawn as a wave. */
export function hum(notes: readonly number[], secondsEach: number): Buffer {
  const samples = Math.round(RATE * secondsEach * notes.length);
  const sound = Buffer.alloc(44 + samples * 2);
  sound.write("RIFF", 0);
  sound.writeUInt32LE(36 + samples * 2, 4);
  sound.write("WAVEfmt ", 8);
  sound.writeUInt32LE(16, 16);
  sound.writeUInt16LE(1, 20); // plain samples
  sound.writeUInt16LE(1, 22); // one channel
  sound.writeUInt32LE(RATE, 24);
  sound.writeUInt32LE(RATE * 2, 28);
  sound.writeUInt16LE(2, 32);
  sound.writeUInt16LE(16, 34);
  sound.write("data", 36);
  sound.writeUInt32LE(samples * 2, 40);
  for (let i = 0; i < samples; i++) {
    const time = i / RATE;
    const place = (time / secondsEach) % 1;
    const pitch = notes[Math.floor(time / secondsEach)] ?? 0;
    const loudness = Math.sin(Math.PI * place) ** 0.7 * (0.7 + 0.3 * Math.sin(time * 9));
    const phase = 2 * Math.PI * pitch * time;
    const wave = Math.sin(phase) + 0.35 * Math.sin(phase * 2) + 0.15 * Math.sin(phase * 3);
    sound.writeInt16LE(Math.round(9000 * loudness * wave), 44 + i * 2);
  }
  return sound;
}
