import { setVoiceRate } from "./controls";

let speed = 1;

/** How fast voice messages play, in every player, until the page loads anew. */
export const currentVoiceSpeed = (): number => speed;

/** For what plays and waits already, too. */
export function setVoiceSpeed(next: number): void {
  speed = next;
  setVoiceRate(next);
}
