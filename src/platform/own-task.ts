/**
 * Runs `act` in a task of its own, before all other waiting tasks and before the next frame: splits the work that
 * follows from one event, and nothing appears later. Browsers without such tasks run it right after the current code.
 * Returns the undo.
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

/** The same for changes on the screen: they run within the next frame at the latest. */
export function beforePaint(act: () => void): () => void {
  const stop = () => {
    stopTask();
    cancelAnimationFrame(frame);
  };
  const run = () => {
    stop();
    act();
  };
  const stopTask = inOwnTask(run);
  const frame = requestAnimationFrame(run);
  return stop;
}
