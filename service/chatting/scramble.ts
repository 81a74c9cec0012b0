/** 32-bit FNV-1a over UTF-16 code units. */
function hashText(text: string): number {
  let hash = 2166136261;
  for (let at = 0; at < text.length; at++) hash = Math.imul(hash ^ text.charCodeAt(at), 16777619);
  return hash >>> 0;
}

/** Mulberry32. */
function seededRandom(seed: number): () => number {
  let state = seed || 1;
  return () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/**
 * Shuffles the letters of each word in `covered`, a part of `text`: letter by letter as the clients do, or a line
 * in the list would change its letters as soon as the client reads the message itself.
 */
export function scramble(covered: string, text: string): string {
  const draw = seededRandom(hashText(text));
  return covered.replace(/[\p{L}\p{N}]+/gu, (word) => {
    const letters = [...word];
    for (let pass = 0; pass < 4 && letters.length > 1 && letters.join("") === word; pass++) {
      for (let i = letters.length - 1; i > 0; i--) {
        const j = Math.floor(draw() * (i + 1));
        [letters[i], letters[j]] = [letters[j]!, letters[i]!];
      }
    }
    return letters.join("");
  });
}
