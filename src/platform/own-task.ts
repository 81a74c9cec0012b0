/** Does it once it is called, unless it was called off before. */
function putOff(act: () => void, call: (run: () => void) => void): () => void {
  let isOff = false;
  call(() => {
    if (!isOff) act();
  });
  return () => {
    isOff = true;
  };
}

/**
 * Acts in a task of its own, ahead of all that waits, the next frame included: what follows from one event holds the page
 * up for less, and nothing is seen later. Where a browser has no such tasks, right after the code that runs. Gives what
 * calls it off.
 */
export const inOwnTask = (act: () => void): (() => void) =>
  putOff(act, (run) => {
    if ("scheduler" in globalThis) void scheduler.postTask(run, { priority: "user-blocking" });
    else queueMicrotask(run);
  });

/** A frame is being made: another task would come one too late. */
let isInFrame = false;

/** The same for what shows: should a frame come first nevertheless, it doesn't lack it. */
export function beforePaint(act: () => void): () => void {
  if (isInFrame) return putOff(act, queueMicrotask);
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
    // after what this draws, which React does right behind it
    queueMicrotask(() => queueMicrotask(() => (isInFrame = false)));
    run();
  });
  return stop;
}
