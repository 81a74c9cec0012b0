/*
 * Turns polled sound levels into a list of who speaks now and the one person to show large. The
 * hook feeds each reading, with its time, to a `SpeakingDetector`, which remembers for each voice
 * when it was last loud and since when it speaks. The list follows the sound closely, while the
 * active speaker changes more slowly. Samples must come in order of time, as all the rules measure
 * from earlier ones.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { every } from "@/platform/cleanup";
import type { AudioLevels } from "@/stores/calls";

const LOUD = 0.03;
/** Pauses between words don't end the speaking. */
const HOLD_MS = 600;
/** Shorter sounds, such as a cough, don't bring a person to the front. */
const START_MS = 350;
/**
 * Longer than `HOLD_MS`, so in a pause of one second a person leaves the list but stays large.
 */
const KEEP_MS = 1200;
const POLL_MS = 250;

interface Voice {
  /** When it was last loud; 0: never. */
  loudAt: number;
  /** Since when it has been speaking without a longer pause. */
  since: number | null;
}

/** Tells by their loudness who is speaking, and whom one wants to see. */
export class SpeakingDetector {
  readonly #voices = new Map<string, Voice>();
  activeSpeaker: string | null = null;

  /** Gives who speaks now. */
  sample({ peers, local }: AudioLevels, selfId: string, now: number): string[] {
    // Only the peers go to `#choose`; one's own voice gets into the list through `selfId` alone.
    const levels = Object.entries(peers);
    for (const [id, level] of [...levels, [selfId, local] as const]) {
      const { loudAt, since } = this.#voices.get(id) ?? { loudAt: 0, since: null };
      if (level >= LOUD) this.#voices.set(id, { loudAt: now, since: since ?? now });
      else this.#voices.set(id, { loudAt, since: now - loudAt > HOLD_MS ? null : since });
    }
    this.#choose(levels, now);
    const heard = [...levels.map(([id]) => id), selfId];
    // Sorted, so that another order of the peers doesn't look like a change to `isSame`.
    return heard.filter((id) => now - (this.#voices.get(id)?.loudAt ?? 0) <= HOLD_MS).sort();
  }

  #choose(levels: ReadonlyArray<readonly [string, number]>, now: number): void {
    const { activeSpeaker } = this;
    const isThere = levels.some(([id]) => id === activeSpeaker);
    const lastLoud = activeSpeaker ? (this.#voices.get(activeSpeaker)?.loudAt ?? 0) : 0;
    // Somebody who has left the levels is not kept, however lately they were loud.
    if (isThere && now - lastLoud <= KEEP_MS) return;
    // Below any real level, so a person in a short pause at level 0 can still be chosen. If nobody
    // qualifies, the former speaker stays.
    let loudest = -1;
    for (const [id, level] of levels) {
      const since = this.#voices.get(id)?.since ?? null;
      if (since === null || now - since < START_MS || level <= loudest) continue;
      loudest = level;
      this.activeSpeaker = id;
    }
  }
}

const isSame = (one: readonly string[], other: readonly string[]): boolean =>
  one.length === other.length && one.every((id, at) => id === other[at]);

/** Asks for the levels as long as the stage stands. */
export function useSpeaking(getLevels: (() => Promise<AudioLevels>) | undefined, selfId: string) {
  const [state, setState] = useState<{ speaking: readonly string[]; activeSpeaker: string | null }>({
    speaking: [],
    activeSpeaker: null,
  });
  const read = useEffectEvent(() => getLevels?.());
  const isListening = getLevels !== undefined;
  useEffect(() => {
    if (!isListening) return;
    const detector = new SpeakingDetector();
    let isReading = false;
    let isOver = false;
    const look = async () => {
      // One reading at a time: ticks during a slow one are dropped, so answers can't overtake each
      // other.
      if (isReading || document.hidden) return;
      isReading = true;
      // A failed reading becomes null and is skipped; what was shown stays until the next one.
      const levels = await read()?.catch(() => null);
      isReading = false;
      if (!levels || isOver) return;
      const speaking = detector.sample(levels, selfId, Date.now());
      setState((shown) => {
        // A new detector starts with nobody, so the person shown before stays until it has chosen.
        const activeSpeaker = detector.activeSpeaker ?? shown.activeSpeaker;
        const isKept = activeSpeaker === shown.activeSpeaker && isSame(speaking, shown.speaking);
        return isKept ? shown : { speaking, activeSpeaker };
      });
    };
    void look();
    const stop = every(POLL_MS, () => void look());
    return () => {
      isOver = true;
      stop();
    };
  }, [isListening, selfId]);
  return isListening ? state : { speaking: [], activeSpeaker: null };
}
