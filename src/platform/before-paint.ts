/**
 * Acts in a task of its own that still comes before the next frame: what follows from one event holds the page up for
 * less, and nothing is seen later. Gives what calls it off.
 */
export function beforePaint(act: () => void): () => void {
  let isOver = false;
  const run = () => {
    if (!isOver) act();
    isOver = true;
  };
  if ("scheduler" in globalThis) {
    void scheduler.postTask(run, { priority: "user-blocking" });
    // a frame may be faster
    requestAnimationFrame(run);
  } else queueMicrotask(run);
  return () => {
    isOver = true;
  };
}
