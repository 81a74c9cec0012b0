/**
 * Acts in a task of its own, ahead of all that waits, the next frame included: what follows from one event holds the page
 * up for less, and nothing is seen later. Where a browser has no such tasks, right after the code that runs. Gives what
 * calls it off.
 */
export function inOwnTask(act: () => void): () => void {
  let isOff = false;
  const run = () => {
    if (!isOff) act();
  };
  if ("scheduler" in globalThis) void scheduler.postTask(run, { priority: "user-blocking" });
  else queueMicrotask(run);
  return () => {
    isOff = true;
  };
}

/** A frame is being made: what is put off now comes one too late. */
let isInFrame = false;

/** The same for what shows: should a frame come first nevertheless, it doesn't lack it. */
export function beforePaint(act: () => void): () => void {
  if (isInFrame) {
    act();
    return () => {};
  }
  const stop = () => {
    stopTask();
    cancelAnimationFrame(frame);
  };
  const run = () => {
    stop();
    act();
  };
  const stopTask = inOwnTask(run);
  const frame = requestAnimationFrame(() => {
    isInFrame = true;
    run();
    // after what this draws, which React does right behind it
    queueMicrotask(() => {
      isInFrame = false;
    });
  });
  return stop;
}
