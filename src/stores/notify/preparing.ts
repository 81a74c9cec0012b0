import { after, Cleanup, listen, whenIdle } from "@/platform/cleanup";
import { makeContextAhead } from "./audio";

/** Whoever goes on at once, to the next chat for one, isn't held up. */
const AFTER_MS = 1000;
const WITHIN_MS = 10_000;
const WITHOUT_IDLE_MS = 1000;

let isPrepared = false;

/**
 * Makes the audio engine ready for the first sound while nobody waits for the page, until undone. The first context of
 * a browser holds its page up for 140 ms, until the browser's audio service has started. Asking for the devices starts
 * that as well, and the page goes on meanwhile; it asks the user nothing.
 */
export function prepareSounds(): () => void {
  const { mediaDevices, userActivation } = navigator;
  if (isPrepared || !mediaDevices) return () => {};
  const waiting = new Cleanup();
  let isWanted = true;
  const whenCalm = (act: () => void) => waiting.add(whenIdle(WITHIN_MS, WITHOUT_IDLE_MS, act));
  const startService = async () => {
    await mediaDevices.enumerateDevices().catch(() => {});
    if (!isWanted) return;
    whenCalm(() => {
      isPrepared = true;
      makeContextAhead();
    });
  };
  const begin = () => {
    waiting.run();
    waiting.add(after(AFTER_MS, () => whenCalm(startService)));
  };
  // before the first press browsers let nothing sound, and complain of a context
  if (userActivation?.hasBeenActive !== false) begin();
  else
    for (const type of ["pointerup", "keydown"]) waiting.add(listen(window, type, begin, { capture: true }));
  return () => {
    isWanted = false;
    waiting.run();
  };
}
