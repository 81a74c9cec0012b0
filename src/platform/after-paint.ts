import { useEffect, useState } from "react";
import { after, Cleanup, listen } from "@/platform/cleanup";

/**
 * Acts right after the next frame is on the screen: the work doesn't delay that frame, and the layout is up to date, so
 * measuring is cheap.
 */
export function afterPaint(act: () => void): () => void {
  let stopWaiting = () => {};
  const frame = requestAnimationFrame(() => {
    stopWaiting = after(0, act);
  });
  return () => {
    cancelAnimationFrame(frame);
    stopWaiting();
  };
}

/**
 * A hidden page draws no frames, and a page may become hidden while this waits: then this timer resolves the promise.
 */
const WITHOUT_FRAME_MS = 100;

/** The same as a promise; it also resolves in a hidden page. */
export function nextPaint(): Promise<void> {
  return new Promise((resolve) => {
    const hasFrames = typeof requestAnimationFrame === "function";
    if (hasFrames) afterPaint(resolve);
    after(hasFrames ? WITHOUT_FRAME_MS : 0, resolve);
  });
}

const consequences: Array<() => void> = [];
let isGoingOn = false;

function goOn(): void {
  try {
    consequences.shift()?.();
  } finally {
    // only now: what this piece asked for needn't wait for another frame
    isGoingOn = consequences.length > 0;
    if (isGoingOn) after(0, goOn);
  }
}

/**
 * For the work that follows from an event, such as updating caches after a new message: runs once the page shows the
 * event, each piece in a task of its own, in the order of the calls. With `isInSight` false nothing of the event is on
 * the screen, and no frame is waited for. A hidden page does everything at once: its timers may sleep for a minute.
 */
export function afterNews(act: () => void, isInSight = true): void {
  consequences.push(act);
  if (typeof document === "undefined" || document.visibilityState === "hidden") {
    while (consequences.length > 0) consequences.shift()!();
  } else if (!isGoingOn) {
    isGoingOn = true;
    if (isInSight) void nextPaint().then(goOn);
    else after(0, goOn);
  }
}

/** The value, one frame late: for slow parts of a screen, so that the rest of it appears first. */
export function useAfterPaint<T>(value: T, atFirst = value): T {
  const [shown, show] = useState(atFirst);
  useEffect(() => (shown === value ? undefined : afterPaint(() => show(value))), [shown, value]);
  return shown;
}

/**
 * Starts something once the next frame is on the screen; the function it returns stops it, or keeps it from starting.
 * For effects without visible result: React would run them before the frame that answers a press.
 */
export function startAfterPaint(start: () => () => void): () => void {
  const waiting = new Cleanup();
  const started = new Cleanup();
  const begin = () => {
    waiting.run();
    started.add(start());
  };
  // a hidden page draws no frames, and the page may become hidden while this waits
  if (document.visibilityState === "hidden") begin();
  else {
    waiting.add(afterPaint(begin));
    waiting.add(listen(document, "visibilitychange", begin));
  }
  return () => {
    waiting.run();
    started.run();
  };
}
