import { listen } from "@/platform/cleanup";
import { isIos, phonePlugin } from "@/platform/host";
import { appLog } from "@/platform/log";
import { updateAppHeight } from "../height";
import { belowKeyboardHeight, imeHeight, onInsetsChange, refreshInsets, webViewHeight } from "../insets";
import { tellKeyboard } from "./tell";

const DURATION_MS = 250;
const POLL_MS = 60;
const MOST_POLLS = 14;
/** A page that much shorter than its window has lost the room to a keyboard. */
const SHRUNK_PX = 40;

export interface KeyboardMeasures {
  /** Height of the visible viewport. */
  visible: number;
  inner: number;
  /** -1 where the host doesn't know them. */
  webView: number;
  ime: number;
  /** What the keyboard plugin said, and the part of it that lies below the page. */
  reported: number;
  below: number;
}

/** The part of the keyboard that still covers the page; nothing when the host made the page shorter. */
export function measureOverlap({ visible, inner, webView, ime, reported, below }: KeyboardMeasures): number {
  const keyboard = ime >= 0 ? ime : Math.max(0, reported - below);
  const above = (webView > 0 ? webView : inner) - keyboard;
  return Math.max(0, visible - above);
}

const visibleHeight = () => window.visualViewport?.height ?? window.innerHeight;
const visibleTop = () => window.visualViewport?.offsetTop ?? 0;

/**
 * Follows the keyboard by measuring, for hosts whose apps send no frames of its movement. Once `isNative` says
 * that frames come, it only writes the log.
 */
export function followByMeasuring(isNative: () => boolean): void {
  const { style } = document.documentElement;
  let reported = 0;
  let published = -1;
  let lastTop = -1;
  let lastLine = "";
  /** The visible viewport when the keyboard last announced itself. */
  let before = { height: -1, top: -1 };
  let polling: ReturnType<typeof setInterval> | undefined;

  function measure(): number {
    const measures: KeyboardMeasures = {
      visible: visibleHeight(),
      inner: window.innerHeight,
      webView: webViewHeight(),
      ime: imeHeight(),
      reported,
      below: belowKeyboardHeight(),
    };
    const overlap = measureOverlap(measures);
    const known = (height: number) => (height < 0 ? "n/a" : Math.round(height));
    const line = [
      `kb vv=${Math.round(measures.visible)}`,
      `vvTop=${Math.round(visibleTop())}`,
      `inner=${measures.inner}`,
      `webH=${known(measures.webView)}`,
      `ime=${known(measures.ime)}`,
      `kbH=${Math.round(reported)}`,
      `below=${Math.round(measures.below)}`,
      `app=${style.getPropertyValue("--app-height") || "unset"}`,
      `→ ${Math.round(overlap)}`,
    ].join(" ");
    if (line !== lastLine) appLog.info(line);
    lastLine = line;
    return overlap;
  }

  function publishTop(): void {
    const top = visibleTop();
    if (top !== lastTop) style.setProperty("--vv-top", `${top}px`);
    lastTop = top;
  }

  function publish(overlap: number): void {
    if (isNative()) return;
    const isShown = reported > 0 || overlap > 0 || window.innerHeight - visibleHeight() > SHRUNK_PX;
    style.setProperty("--kb-sab", isShown ? "0px" : "var(--sab)");
    publishTop();
    const height = Math.round(overlap);
    if (height === published) return;
    published = height;
    tellKeyboard({ height, duration: DURATION_MS });
    style.setProperty("--kb-height", `${height}px`);
  }

  /** The sizes settle at their own pace: waits until two measurements agree on something new. */
  function poll(): void {
    clearInterval(polling);
    if (isNative()) return;
    let ticks = 0;
    let previous: number | undefined;
    polling = setInterval(() => {
      ticks += 1;
      updateAppHeight();
      const overlap = measure();
      const hasMoved = before.height < 0 || visibleHeight() !== before.height || visibleTop() !== before.top;
      const isSettled = overlap === previous && (isIos() || overlap === 0 || hasMoved);
      previous = overlap;
      if (!isSettled && ticks < MOST_POLLS) return;
      clearInterval(polling);
      publish(overlap);
    }, POLL_MS);
  }

  function onShow(height: number): void {
    if (isNative()) {
      appLog.info(`kb show h=${height}`);
      return;
    }
    style.setProperty("--kb-duration", `${DURATION_MS}ms`);
    reported = height;
    before = { height: visibleHeight(), top: visibleTop() };
    appLog.info(`kb show h=${height} vv0=${Math.round(before.height)}`);
    refreshInsets();
    if (isIos()) publish(measure());
    poll();
  }

  function onHide(): void {
    appLog.info("kb hide");
    if (isNative()) return;
    style.setProperty("--kb-duration", `${DURATION_MS}ms`);
    reported = 0;
    before = { height: -1, top: -1 };
    refreshInsets();
    if (isIos()) publish(measure());
    poll();
    window.scrollTo(0, 0);
  }

  const viewport = window.visualViewport;
  for (const change of ["resize", "scroll"]) {
    if (!viewport) break;
    listen(viewport, change, () => {
      publishTop();
      poll();
    });
  }
  onInsetsChange(poll);
  const keyboard = phonePlugin("Keyboard");
  keyboard?.addListener("keyboardWillShow", ({ keyboardHeight }) => onShow(keyboardHeight)).catch(() => {});
  keyboard?.addListener("keyboardWillHide", onHide).catch(() => {});
}
