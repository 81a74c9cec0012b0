import { useEffect, useState } from "react";
import { after, Cleanup, listen } from "@/platform/cleanup";

/** Acts once the next frame is on the screen: it delays nothing that one waits for, and reading sizes costs nothing. */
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

/** A hidden page has no frames, and one may be hidden while it waits. */
const WITHOUT_FRAME_MS = 100;

/** The same as a promise. It is kept in a hidden page, too. */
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
  const act = consequences.shift();
  isGoingOn = consequences.length > 0;
  if (isGoingOn) after(0, goOn);
  act?.();
}

/**
 * Does what follows from news once the page shows them: each in a task of its own, in the order of these calls. Where
 * they aren't in sight no frame is waited for, since asking for one takes as long as the rest. A hidden page shows
 * nothing, and its timers may sleep for a minute: there it is done at once.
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

/** A value that changes one frame late: for parts that take long to draw beside what one waits for. */
export function useAfterPaint<T>(value: T, atFirst = value): T {
  const [shown, show] = useState(atFirst);
  useEffect(() => (shown === value ? undefined : afterPaint(() => show(value))), [shown, value]);
  return shown;
}

/**
 * Starts something once the next frame is on the screen; gives what ends it, or keeps it from starting. For effects
 * that nobody sees: React runs them before it shows what a press has changed.
 */
export function startAfterPaint(start: () => () => void): () => void {
  const waiting = new Cleanup();
  const started = new Cleanup();
  const begin = () => {
    waiting.run();
    started.add(start());
  };
  // a hidden page has no frames, and one may be hidden while it waits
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
