/** Lets `call` decide when `act` runs; the returned function cancels it. */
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
 * Runs `act` in a task of its own, before all other waiting tasks and before the next frame: splits the work that
 * follows from one event, and nothing appears later. Browsers without such tasks run it right after the current code.
 * Returns the undo.
 */
export const inOwnTask = (act: () => void): (() => void) =>
  putOff(act, (run) => {
    if ("scheduler" in globalThis) void scheduler.postTask(run, { priority: "user-blocking" });
    else queueMicrotask(run);
  });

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
