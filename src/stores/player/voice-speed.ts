import { createStore, useStore } from "@/platform/store";
import { setVoiceRate } from "./controls";

/** How fast voice messages play, in every player, until the page loads anew. */
const speed = createStore(1);

export const currentVoiceSpeed = speed.get;
export const useVoiceSpeed = (): number => useStore(speed);

/** Also changes a message that plays right now. */
export function setVoiceSpeed(next: number): void {
  speed.set(next);
  setVoiceRate(next);
}
