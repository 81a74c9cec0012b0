/**
 * What makes "zalgo" and "scramble" texts look alike on every device: the same seed gives the same letters. The
 * numbers are part of what all clients agree on.
 */

/** 32-bit FNV-1a over UTF-16 code units. */
export function hashText(text: string): number {
  let hash = 2166136261;
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 16777619);
  return hash >>> 0;
}

/** Mulberry32: each call gives the next number from 0 up to, not including, 1. */
export function seededRandom(seed: number): () => number {
  let state = seed >>> 0 || 1;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

const WORDS = /[\p{L}\p{N}]+/gu;
const MAX_SHUFFLES = 4;

/**
 * Shuffles the letters of each word. One generator runs through the whole text: all clients must get the same letters.
 */
export function scrambleWords(text: string, seed: number): string {
  const draw = seededRandom(seed);
  return text.replace(WORDS, (word) => {
    const letters = [...word];
    if (letters.length < 2) return word;
    for (let pass = 0; pass < MAX_SHUFFLES; pass++) {
      for (let i = letters.length - 1; i > 0; i--) {
        const j = Math.floor(draw() * (i + 1));
        [letters[i], letters[j]] = [letters[j]!, letters[i]!];
      }
      if (letters.join("") !== word) break;
    }
    return letters.join("");
  });
}

/** What flickers while a scrambled word is put in order. */
export const SCRAMBLE_ALPHABET = "абвгдеёжзийклмнопрстуфхцчшщъыьэюяabcdefghijklmnopqrstuvwxyz0123456789"; // not translated

const marksOf = (codes: string): string[] =>
  codes.split(" ").map((code) => String.fromCharCode(Number.parseInt(code, 16)));

const ZALGO_UP = marksOf(
  "30d 30e 304 305 33f 311 306 310 352 357 351 307 308 30a 342 343 344 34a 34b 34c 303 302 30c 350 " +
    "300 301 30b 30f 312 313 314 33d 309 363 364 365 366 367 368 369 36a 36b 36c 36d 36e 36f 33e 35b",
);
const ZALGO_MIDDLE = marksOf(
  "315 31b 340 341 358 321 322 327 328 334 335 336 34f 35c 35d 35e 35f 360 362 338 337 361",
);
const ZALGO_DOWN = marksOf(
  "316 317 318 319 31c 31d 31e 31f 320 324 325 326 329 32a 32b 32c 32d 32e 32f 330 " +
    "331 332 333 339 33a 33b 33c 345 347 348 349 34d 34e 353 354 355 356 359 35a 323",
);

/** Piles signs above, through and below each letter. */
export function zalgoText(text: string, seed: number): string {
  const draw = seededRandom(seed);
  const pick = (count: number, marks: readonly string[]) => {
    let picked = "";
    for (let i = 0; i < count; i++) picked += marks[Math.floor(draw() * marks.length)];
    return picked;
  };
  let piled = "";
  for (const letter of text) {
    piled += letter;
    if (/\s/.test(letter)) continue;
    const up = 1 + Math.floor(draw() * 4);
    const middle = Math.floor(draw() * 2);
    const down = 1 + Math.floor(draw() * 3);
    piled += pick(up, ZALGO_UP) + pick(middle, ZALGO_MIDDLE) + pick(down, ZALGO_DOWN);
  }
  return piled;
}
