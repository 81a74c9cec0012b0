import { after } from "@/platform/cleanup";
import { readPosition, seekLive, setLivePace } from "@/stores/player";

/** Once the sound has run this long, its delay can be measured. */
const SETTLED_SECONDS = 0.3;
/** The player tells its place several times a second: a longer way was a jump. */
const LEAP_SECONDS = 1;
/** A delay too short to be heard. */
const HEARD_SECONDS = 0.02;
/** A longer delay is corrected by a jump, which isn't exact; the rest by playing a little faster or slower. */
const JUMP_SECONDS = 0.25;
const EASE_SECONDS = 1.2;

/**
 * Brings each item into step with the other listeners: after the start the sound comes out late, on each device by
 * another time.
 */
export class Settling {
  #watched: { from: number; last: number; hasJumped: boolean } | null = null;

  /** `readDelay` gives the seconds by which the sound is late; null while the station is paused. */
  constructor(private readonly readDelay: () => number | null) {}

  get isWaiting(): boolean {
    return this.#watched !== null;
  }

  start(hasJumped = false): void {
    this.#watched = { from: 0, last: Number.POSITIVE_INFINITY, hasJumped };
  }

  stop(): void {
    this.#watched = null;
  }

  /** Runs with every change of the player. */
  follow(): void {
    const watched = this.#watched;
    const delay = watched && this.readDelay();
    if (!watched || delay === null) return;
    const position = readPosition();
    if (Math.abs(position - watched.last) > LEAP_SECONDS) watched.from = position;
    watched.last = position;
    if (position - watched.from < SETTLED_SECONDS) return;
    this.stop();
    if (Math.abs(delay) > JUMP_SECONDS && !watched.hasJumped) {
      this.start(true);
      seekLive(position + delay);
    } else if (Math.abs(delay) > HEARD_SECONDS) {
      const share = Math.max(-JUMP_SECONDS, Math.min(JUMP_SECONDS, delay)) / EASE_SECONDS;
      setLivePace(1 + share);
      after(EASE_SECONDS * 1000, () => setLivePace(1));
    }
  }
}
