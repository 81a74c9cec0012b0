import { after, Cleanup, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";

/** A lost connection in our own words: screens would show the browser's English ones. */
export const noConnection = (cause: unknown): TypeError =>
  new TypeError(translate("Нет соединения с сервером"), { cause });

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

/**
 * The outcome of a task, or a failure when the signal fires or the time is up. The task begins at once and hears of
 * its end through the signal that it is given.
 */
export async function within<T>(
  { limitMs, signal }: { limitMs?: number; signal?: AbortSignal },
  task: (signal?: AbortSignal) => Promise<T>,
): Promise<T> {
  if (limitMs === undefined && !signal) return task();
  signal?.throwIfAborted();
  const end = new AbortController();
  const cleanup = new Cleanup();
  if (signal) cleanup.add(listen(signal, "abort", () => end.abort(signal.reason)));
  const timeUp = new DOMException("No answer in time", "TimeoutError");
  if (limitMs !== undefined) cleanup.add(after(limitMs, () => end.abort(timeUp)));
  try {
    return await unlessAborted(task(end.signal), end.signal);
  } catch (error) {
    throw error === timeUp ? noConnection(error) : error;
  } finally {
    cleanup.run();
  }
}
