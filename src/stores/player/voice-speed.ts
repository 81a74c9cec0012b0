import { setVoiceRate } from "./controls";

let speed = 1;

/** How fast voice messages play, in every player, until the page loads anew. */
/** A tap goes on to the next one. */
const TAPPED: readonly number[] = [1, 1.5, 2, 0.5];

/** One that isn't among those of the taps leads back to the first. */
export const nextSpeed = (speed: number): number => TAPPED[(TAPPED.indexOf(speed) + 1) % TAPPED.length]!;

export const currentVoiceSpeed = (): number => speed;

/** For what plays and waits already, too. */
export function setVoiceSpeed(next: number): void {
  speed = next;
  setVoiceRate(next);
}
