import { after, Cleanup, listen } from "@/platform/cleanup";

/** Ends when the time has passed, the signal fires or somebody wakes it, whichever comes first; never fails. */
export function wait(
  ms: number,
  signal?: AbortSignal | null,
  onWake?: (wake: () => void) => () => void,
): Promise<void> {
  return new Promise((resolve) => {
    const cleanup = new Cleanup();
    const end = () => {
      cleanup.run();
      resolve();
    };
    cleanup.add(after(ms, end));
    if (onWake) cleanup.add(onWake(end));
    if (signal) cleanup.add(listen(signal, "abort", end));
    if (signal?.aborted) end();
  });
}

/** The outcome of a task, or a failure as soon as the signal fires; the task itself goes on unheard. */
export function unlessAborted<T>(
  task: Promise<T>,
  signal: AbortSignal | null | undefined,
  makeError: (signal: AbortSignal) => unknown = () => signal?.reason,
): Promise<T> {
  if (!signal) return task;
  return new Promise((resolve, reject) => {
    const give = () => reject(makeError(signal));
    const stopListening = listen(signal, "abort", give);
    task.then(resolve, reject).finally(stopListening);
    if (signal.aborted) give();
  });
}
