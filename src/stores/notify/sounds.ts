import { after, Cleanup } from "@/platform/cleanup";
import { keepRecent } from "@/platform/recent";
import { readSetting } from "@/stores/settings";
import { getAudioContext, holdAudioSession, holdContext } from "./audio";

export interface PlayOptions {
  loop?: boolean;
  /** 0 to 1. */
  volume?: number;
  /** Played for a user's tap: it is heard on a phone switched to silent, too. */
  tap?: boolean;
  onEnded?: () => void;
}

/** Before the first click browsers keep the engine waiting: sounds that wait longer would all play at that click. */
const START_WITHIN_MS = 1000;

/** Decoded sounds are large: somebody may listen through a whole catalogue. */
const MOST_KEPT = 20;

/** By address, the one played longest ago first. */
const buffers = new Map<string, Promise<AudioBuffer>>();

async function load(context: AudioContext, url: string): Promise<AudioBuffer> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`HTTP ${response.status}`);
  return context.decodeAudioData(await response.arrayBuffer());
}

/** The last files are kept as they were decoded; one that failed is tried again by the next play. */
function decodedSound(context: AudioContext, url: string): Promise<AudioBuffer> {
  const buffer = buffers.get(url) ?? load(context, url);
  keepRecent(buffers, url, buffer, MOST_KEPT);
  buffer.catch(() => buffers.delete(url));
  return buffer;
}

async function wake(context: AudioContext, patienceMs: number): Promise<void> {
  let stopWaiting = () => {};
  const tooLong = new Promise<never>((_, reject) => {
    if (patienceMs < Number.POSITIVE_INFINITY) {
      stopWaiting = after(patienceMs, () => reject(new Error("the audio engine waits for a click")));
    }
  });
  // whatever `state` says: it is still "running" while a suspension is under way
  await Promise.race([context.resume(), tooLong]).finally(() => stopWaiting());
}

const playNothing = () => {};

/**
 * Plays a sound and gives what stops it, as soon as it has started. One that can't be played counts as ended, and
 * `onEnded` is called.
 */
export async function playSound(
  url: string,
  { loop = false, volume = 1, tap = false, onEnded }: PlayOptions = {},
): Promise<() => void> {
  const isWanted = !url.includes("/sounds/send") || readSetting("sfx_send");
  const context = isWanted ? getAudioContext() : null;
  if (!context) {
    onEnded?.();
    return playNothing;
  }

  // gives back what this play has taken and no more: another sound may be running
  const taken = new Cleanup();
  try {
    if (tap) taken.add(holdAudioSession());
    taken.add(holdContext());
    const buffer = decodedSound(context, url);
    await wake(context, loop ? Number.POSITIVE_INFINITY : START_WITHIN_MS);
    const source = new AudioBufferSourceNode(context, { buffer: await buffer, loop });
    source.connect(new GainNode(context, { gain: volume })).connect(context.destination);
    source.onended = () => {
      taken.run();
      onEnded?.();
    };
    source.start();
    return () => {
      try {
        source.stop();
      } catch {
        // it has ended
      }
    };
  } catch {
    taken.run();
    onEnded?.();
    return playNothing;
  }
}
