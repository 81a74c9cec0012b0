/*
 * Holds the feed at the same distance from its end when the on-screen keyboard changes the room it
 * has. Each change of height runs `move`, which measures first, scrolls in the next frame and lets
 * `slide` play the jump as a motion. Under a finger nothing is animated, and `scroller.keep()` is
 * called once it lifts. A delayed check logs what gap is left. The returned function drops the
 * listeners and the pending check.
 */
import { after, Cleanup, listen } from "@/platform/cleanup";
import { type KeyboardEventDetail, on } from "@/platform/events";
import { appLog } from "@/platform/log";
import { distanceToEnd, endOf } from "@/platform/reading";
import { gapBelow, logTail } from "./diagnostics";
import type { Page, Scroller } from "./Scroller";

const EASE = "cubic-bezier(0.17, 0.59, 0.4, 1)";
const ONE_FRAME_MS = 16;
const CHECK_DELAY_MS = 80;
const LARGEST_GAP_PX = 40;
/** A finger that goes so far down puts the keyboard away. */
const PUT_AWAY_PX = 50;

function checkGap(height: number, page: Page): void {
  const gap = gapBelow(page);
  const { transform } = getComputedStyle(page.feed);
  const moving = page.content.getAnimations().length;
  appLog.info(
    `kbcheck kb=${height} gap=${gap} dist=${Math.round(distanceToEnd(page.feed))} tf=${transform} anims=${moving}`,
  );
  if (gap > LARGEST_GAP_PX) logTail("kb", page);
}

/** Keeps the feed's end where it is above the on-screen keyboard, and moves the messages in step with it. */
export function followKeyboard(page: Page, scroller: Scroller): () => void {
  const { feed, content } = page;
  const cleanup = new Cleanup();
  let height = 0;
  let stopChecking = () => {};
  /** The keyboard came or went under the finger. */
  let hasMovedInTouch = false;

  const checkAfter = (ms: number) => {
    stopChecking();
    stopChecking = after(ms, () => checkGap(height, page));
  };

  const slide = (shift: number, { duration, ease, ts }: KeyboardEventDetail) => {
    for (const animation of content.getAnimations()) animation.cancel();
    // A late event skips what should have been played by now, but one frame is left: with a
    // duration of 250 and a `ts` 300 ms ago, `late` is 234. The caller lets no duration of 16 or
    // less through, so it can't fall below zero.
    const late = Math.min(ts ? Math.max(0, Date.now() - ts) : 0, duration - ONE_FRAME_MS);
    content.animate([{ transform: `translateY(${shift}px)` }, { transform: "none" }], {
      duration,
      easing: ease || EASE,
      delay: -late,
    });
    checkAfter(duration);
  };

  const move = (detail: KeyboardEventDetail) => {
    if (detail.height === height) return;
    height = detail.height;
    hasMovedInTouch = scroller.input.touching;
    if (detail.translate) {
      checkAfter(detail.duration + CHECK_DELAY_MS);
      return;
    }
    // Measured before the frame callback scrolls. At the end of 2000 px with 700 visible, the top
    // is 1300; with 400 visible the target is 1600, and the messages start 300 px lower, where
    // they stood.
    const before = feed.scrollTop;
    const distance = distanceToEnd(feed);
    requestAnimationFrame(() => {
      const target = endOf(feed) - distance;
      scroller.moveTo(target);
      const shift = feed.scrollTop - before;
      appLog.info(
        `kbfeed kb=${height} touch=${hasMovedInTouch ? 1 : 0} top=${Math.round(before)}>${Math.round(target)}>${Math.round(feed.scrollTop)} dist=${Math.round(distance)} sh=${feed.scrollHeight} ch=${feed.clientHeight}`,
      );
      if (!hasMovedInTouch && Math.abs(shift) >= 1 && detail.duration > ONE_FRAME_MS) slide(shift, detail);
    });
  };

  let touchedAt: number | null = null;
  const passive = { passive: true };
  cleanup.add(on("velk:keyboard", move));
  // Wrapped, since `stopChecking` is replaced with each check: passed directly, it would stay the
  // empty function.
  cleanup.add(() => stopChecking());
  cleanup.add(
    listen(
      feed,
      "touchstart",
      ({ touches }: TouchEvent) => {
        touchedAt = touches[0]?.clientY ?? null;
      },
      passive,
    ),
  );
  cleanup.add(
    listen(
      feed,
      "touchmove",
      ({ touches }: TouchEvent) => {
        if (height === 0 || touchedAt === null || (touches[0]?.clientY ?? 0) - touchedAt <= PUT_AWAY_PX)
          return;
        // Forgotten, so that one touch takes the focus away once.
        touchedAt = null;
        (document.activeElement as HTMLElement | null)?.blur();
      },
      passive,
    ),
  );
  for (const end of ["touchend", "touchcancel"]) {
    cleanup.add(
      listen(feed, end, () => {
        if (hasMovedInTouch) requestAnimationFrame(() => scroller.keep());
        hasMovedInTouch = false;
      }),
    );
  }
  return () => cleanup.run();
}
