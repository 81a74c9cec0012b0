import { listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { phonePlugin } from "@/platform/host";
import { appLog } from "@/platform/log";
import { prefersReducedMotion } from "@/platform/motion";
import { easeFromSamples, keyboardHeightOf, numberIn } from "./frames";
import { isFocusLiftable, moveMarked, prepareMarked, RELEASE_AFTER_MS, releaseMarked } from "./marked";
import { tellKeyboard } from "./tell";

/** The next frame that the page can draw is about two frames away. */
const PIPELINE_MS = 32;

/** Moves the page with the frames that the app injects; calls `onNative` once they are sure to come. */
export function followAndroidFrames(onNative: () => void): void {
  const plugin = phonePlugin("KeyboardSync");
  let isOn = false;
  let isPrepared = false;
  let isCut = false;
  /** Height in page pixels, whatever the page makes of it. */
  let keyboard = 0;
  let applied = 0;
  let releasing: ReturnType<typeof setTimeout> | undefined;

  /** A focused field that can't rise needs the app to shorten the page instead. */
  function updateCut(): void {
    const next = keyboard > 0 && !isFocusLiftable();
    if (next === isCut) return;
    isCut = next;
    void plugin?.setMode({ cut: next }).catch(() => {});
  }

  function apply(duration: number, ease: string, late: number): void {
    const height = isCut ? 0 : keyboard;
    if (height !== applied) {
      applied = height;
      tellKeyboard({ height, duration, ease, ts: Date.now() - late, translate: true });
    }
    moveMarked({ height, duration, ease, late }, true);
  }

  function onFrame(frame: Record<string, unknown>): void {
    if (!isOn) return;
    keyboard = keyboardHeightOf(Math.max(0, numberIn(frame, "px")) / (window.devicePixelRatio || 1));
    updateCut();
    const duration = prefersReducedMotion() ? 0 : Math.max(0, numberIn(frame, "duration"));
    const ease = easeFromSamples(frame.ease);
    const waited = Math.max(0, Date.now() - numberIn(frame, "ts", Date.now()));
    const late = Math.min(Math.max(0, duration - 16), waited - numberIn(frame, "offset") + PIPELINE_MS);
    const numbers = `h=${Math.round(keyboard)} ms=${Math.round(duration)} late=${Math.round(late)}ms`;
    appLog.info(`kbsync ${numbers}${isCut ? " cut" : ""}`);
    if ((isCut ? 0 : keyboard) !== applied) apply(duration, ease, late);
    clearTimeout(releasing);
    if (keyboard === 0) releasing = setTimeout(release, duration + RELEASE_AFTER_MS);
  }

  function release(): void {
    isPrepared = false;
    releaseMarked();
  }

  function onFocusChange(): void {
    if (!isOn) return;
    updateCut();
    const focused = document.activeElement;
    if (focused && focused !== document.body && isFocusLiftable()) {
      clearTimeout(releasing);
      if (!isPrepared) prepareMarked();
      isPrepared = true;
    }
    // a sheet that opened under the keyboard hasn't moved yet
    if (keyboard > 0) apply(0, easeFromSamples(null), 0);
  }

  on("velk:kbframe", onFrame);
  for (const change of ["focusin", "focusout"]) {
    listen(document, change, () => void setTimeout(onFocusChange));
  }
  void plugin
    ?.enable()
    .then(() => {
      isOn = true;
      onNative();
      updateCut();
      const { style } = document.documentElement;
      style.setProperty("--kb-sab", "var(--sab)");
      style.setProperty("--kb-height", "0px");
      appLog.info("kbsync android: on");
    })
    .catch(() => {});
}
