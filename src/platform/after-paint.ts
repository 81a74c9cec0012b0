import { useEffect, useState } from "react";
import { after, Cleanup } from "@/platform/cleanup";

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

/** A value that changes one frame later: for what takes its time beside something that one waits for. */
export function useAfterPaint<T>(value: T, atFirst = value): T {
  const [shown, show] = useState(atFirst);
  useEffect(() => (shown === value ? undefined : afterPaint(() => show(value))), [shown, value]);
  return shown;
}

/**
 * The same for something that goes on until it is undone. An effect is no place for what isn't seen: React runs those of
 * a press before it shows what the press has changed.
 */
export function startAfterPaint(start: () => () => void): () => void {
  // a hidden page has no frames
  if (document.visibilityState === "hidden") return start();
  const cleanup = new Cleanup();
  cleanup.add(afterPaint(() => cleanup.add(start())));
  return () => cleanup.run();
}
