/** What keeps a page from getting in the way of the client around it. */
import { Cleanup, listen } from "@/platform/cleanup";

/** Says whether one more is still within `most` in any `ms`; the clock is the caller's. */
export function rateLimit(most: number, ms: number): (now: number) => boolean {
  let times: number[] = [];
  return (now) => {
    times = times.filter((time) => now - time < ms);
    times.push(now);
    return times.length <= most;
  };
}

const LINK_PAUSE_MS = 1000;

/**
 * Where nothing blocks pop-ups, a page could open hundreds of links: without a fresh tap only one is allowed until the
 * next tap, and never two at once.
 */
export function linkRule(): (hasTapped: boolean, now: number) => boolean {
  let isSpent = false;
  let openedAt = Number.NEGATIVE_INFINITY;
  return (hasTapped, now) => {
    if (hasTapped) isSpent = false;
    if (isSpent || now - openedAt < LINK_PAUSE_MS) return false;
    isSpent = !hasTapped;
    openedAt = now;
    return true;
  };
}

const MOST_THEFTS = 2;
const THEFTS_MS = 1000;

/**
 * A page that is hidden or covered can still take the focus, and would read what is typed into the client. The focus
 * goes back to where it was; a page that insists is reported.
 */
export function guardFocus(
  frame: HTMLIFrameElement,
  mayHaveFocus: () => boolean,
  onInsisting: () => void,
): () => void {
  const isWithin = rateLimit(MOST_THEFTS, THEFTS_MS);
  const cleanup = new Cleanup();
  let owner = document.activeElement;
  cleanup.add(
    listen(document, "focusin", () => {
      if (document.activeElement !== frame) owner = document.activeElement;
    }),
  );
  const takeBack = () => {
    if (document.activeElement !== frame || mayHaveFocus()) return;
    frame.blur();
    if (owner instanceof HTMLElement && owner.isConnected) owner.focus({ preventScroll: true });
    if (!isWithin(Date.now())) onInsisting();
  };
  // the browser moves the focus only after this event, and after its microtasks
  cleanup.add(listen(window, "blur", () => void setTimeout(takeBack)));
  return () => cleanup.run();
}
