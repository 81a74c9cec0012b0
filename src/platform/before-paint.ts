/**
 * Acts in a task of its own that still comes before the next frame: what follows from one event holds the page up for
 * less, and nothing is seen later. Right after the task that runs where a browser has no such ones. Gives what calls it
 * off.
 */
export function beforePaint(act: () => void): () => void {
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
