import { after, Cleanup } from "@/platform/cleanup";

/** Once the next frame is on the screen: nobody waits for what is done then, and reading sizes costs nothing. */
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
