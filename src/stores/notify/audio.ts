import { after } from "@/platform/cleanup";

/** An idle context keeps the sound hardware awake. */
const SUSPEND_AFTER_MS = 800;

let context: AudioContext | null | undefined;
let playing = 0;
let stopTimer = () => {};

/** The one context of all short sounds; null where the platform has none. */
export function getAudioContext(): AudioContext | null {
  if (context !== undefined) return context;
  try {
    context = new AudioContext();
  } catch {
    context = null;
  }
  return context;
}

/** Makes the context before the first sound, and suspends it until then: it may start running by itself. */
export function makeContextAhead(): void {
  if (context === undefined)
    void getAudioContext()
      ?.suspend()
      .catch(() => {});
}

/** Makes a function that does its work at the first call only. */
function once(act: () => void): () => void {
  let isDone = false;
  return () => {
    if (isDone) return;
    isDone = true;
    act();
  };
}

/** Keeps the context awake until undone. */
export function holdContext(): () => void {
  playing += 1;
  stopTimer();
  return once(() => {
    playing -= 1;
    if (playing > 0) return;
    stopTimer();
    stopTimer = after(SUSPEND_AFTER_MS, () => {
      if (context?.state === "running") void context.suspend().catch(() => {});
    });
  });
}

interface PageAudioSession {
  type: string;
}

let sessionHolders = 0;

function setSessionType(type: "playback" | "auto"): void {
  const session = (navigator as { audioSession?: PageAudioSession }).audioSession;
  if (session) session.type = type;
}

/** Lets a sound that the user asked for be heard on a phone switched to silent, until undone. */
export function holdAudioSession(): () => void {
  sessionHolders += 1;
  setSessionType("playback");
  return once(() => {
    sessionHolders -= 1;
    if (sessionHolders === 0) setSessionType("auto");
  });
}
