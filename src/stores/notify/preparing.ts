import { after, Cleanup, listen, whenIdle } from "@/platform/cleanup";
import { makeContextAhead } from "./audio";

/** Not right after the first press: the next one may follow at once, and would be answered late. */
const AFTER_MS = 1000;
const WITHIN_MS = 10_000;
const WITHOUT_IDLE_MS = 1000;

let isPrepared = false;

/**
 * Makes the audio engine ready for the first sound while the page is idle, until undone. A browser's first context
 * blocks the page for 140 ms, until the audio service has started. `enumerateDevices` starts that service without
 * blocking, and asks the user nothing.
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
  // before the first press browsers play nothing, and log a warning for each context
  if (userActivation?.hasBeenActive !== false) begin();
  else
    for (const type of ["pointerup", "keydown"]) waiting.add(listen(window, type, begin, { capture: true }));
  return () => {
    isWanted = false;
    waiting.run();
  };
}
