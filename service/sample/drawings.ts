/**
 * Builds sample media as plain values: an SVG portrait put together from a description of a
 * person, a hummed tune as a WAV file in memory, and a fixed finger drawing of a sun over the sea.
 * A portrait is a stack of flat shapes in a 96 by 96 box, chosen and coloured by the fields below.
 * The three functions don't call each other and keep no state, so equal arguments give equal
 * results.
 */
export interface Look {
  skin: string;
  hair: string;
  top: string;
  /** Two tones of the wall behind. */
  wall: [string, string];
  style: "short" | "long" | "bun" | "curls" | "bald" | "bob";
  extra?: "glasses" | "beard";
}

/**
 * Styles without an entry, short and bald, get an empty group. The shapes name no colour because
 * they take it from the group that wraps them.
 */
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
  // SVG paints in document order: this hair comes first so that shoulders, neck and face cover it,
  // while beard, fringe and eyes must follow the face.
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

const RATE = 8000;

/** Somebody humming a few notes, as a sound file. */
export function hum(notes: readonly number[], secondsEach: number): Buffer {
  // Three notes of half a second make 8000 * 0.5 * 3 = 12000 samples, so 24000 bytes after the
  // 44-byte header.
  const samples = Math.round(RATE * secondsEach * notes.length);
  const sound = Buffer.alloc(44 + samples * 2);
  sound.write("RIFF", 0);
  // This size leaves out the first 8 bytes of the file, hence 36 and not 44.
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
    // Runs from 0 to 1 within each note, so the loudness starts and ends near zero and notes join
    // without a click.
    const place = (time / secondsEach) % 1;
    const pitch = notes[Math.floor(time / secondsEach)] ?? 0;
    const loudness = Math.sin(Math.PI * place) ** 0.7 * (0.7 + 0.3 * Math.sin(time * 9));
    const phase = 2 * Math.PI * pitch * time;
    const wave = Math.sin(phase) + 0.35 * Math.sin(phase * 2) + 0.15 * Math.sin(phase * 3);
    // The three sines add up to less than 1.5, so the value stays under 13500 and fits 16 bits.
    sound.writeInt16LE(Math.round(9000 * loudness * wave), 44 + i * 2);
  }
  return sound;
}

/** What somebody draws with a finger: a sun over the sea. */
export const drawSun =
  (): string => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200" width="400" height="400">
<g fill="none" stroke-linecap="round" stroke-linejoin="round" stroke-width="9">
<path stroke="#ffb020" d="M72 82c-2-19 15-33 32-29 19 4 27 25 17 41-11 17-39 16-47-3M100 20c1 7-1 11 0 17M148 34c-5 4-7 9-11 12M168 84c-7-1-12 1-19 0M35 84c6 1 11-1 17 0M54 33c4 5 8 8 11 13"/>
<path stroke="#2f80ed" d="M18 138c13-13 23-11 33-1s22 11 33 0 22-11 34 0 22 10 33 0 20-10 30-2M30 166c12-10 21-10 31-1s22 10 33 0 22-10 33 0 21 9 31 1"/>
<path stroke="#eb5757" d="M86 122c3 6 24 7 29-1M101 121l1-31M103 91c10 6 17 14 20 24"/>
</g></svg>`;
