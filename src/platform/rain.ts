/** Messages that follow each other faster than this are a rain. */
const RAIN_MS = 400;

let lastAt = Number.NEGATIVE_INFINITY;
let isOn = false;

/** To be called for each new message, in whatever chat, before anything shows it. */
export function noteMessage(): void {
  const now = performance.now();
  isOn = now - lastAt < RAIN_MS;
  lastAt = now;
}

/**
 * A single message is shown as soon as possible. In a rain that would hold up typing and scrolling: there the work is
 * divided into short pieces, and nothing moves that needn't.
 */
export const isRaining = (): boolean => isOn && performance.now() - lastAt < RAIN_MS;
