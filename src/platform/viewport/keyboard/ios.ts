/*
 * Turns each new keyboard height into one movement: listeners are told first, then the marked
 * elements move. Frames count from the start, but `onNative` waits until the plugin has accepted a
 * listener; if that fails, measuring stays in charge.
 */
import { on } from "@/platform/events";
import { phonePlugin } from "@/platform/host";
import { appLog } from "@/platform/log";
import { keyboardHeightOf, numberIn } from "./frames";
import { moveMarked, RELEASE_AFTER_MS, releaseMarked } from "./marked";
import { tellKeyboard } from "./tell";

/** The system's own timing of its keyboard. */
const OPENING = { duration: 375, ease: "cubic-bezier(0.38, 0.8, 0.125, 1)" };
const CLOSING = { duration: 425, ease: "cubic-bezier(0.3, 1, 0.3, 1)" };

/** Moves the page with the frames that the app injects; calls `onNative` once they are sure to come. */
export function followIosFrames(onNative: () => void): void {
  let last = -1;
  let releasing: ReturnType<typeof setTimeout> | undefined;
  on("velk:kbframe", (frame) => {
    const height = keyboardHeightOf(Math.max(0, Math.round(numberIn(frame, "height"))));
    if (height === last) return;
    // The initial -1 counts as 0, so a first height of 0 takes the closing timing.
    const { duration, ease } = height > Math.max(0, last) ? OPENING : CLOSING;
    last = height;
    const ts = numberIn(frame, "ts", Date.now());
    // Capped so that at least 16 ms of the transition remain, however late the frame.
    const late = Math.min(duration - 16, Math.max(0, Date.now() - ts));
    appLog.info(`kbsync h=${height} late=${Math.round(late)}ms`);
    tellKeyboard({ height, duration, ease, ts, translate: true });
    moveMarked({ height, duration, ease, late }, false);
    // A keyboard that returns before the release must keep its styles.
    clearTimeout(releasing);
    if (height === 0) releasing = setTimeout(releaseMarked, duration + RELEASE_AFTER_MS);
  });
  void phonePlugin("KeyboardSync")
    ?.addListener("change", () => {})
    .then(() => {
      document.documentElement.style.setProperty("--kb-sab", "var(--sab)");
      onNative();
    })
    .catch(() => {});
}
