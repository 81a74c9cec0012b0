const busyCounts = new Map<string, number>();

/** Says that long work (an upload, a call, a recording) begins or ends; no new client is put in place meanwhile. */
export function markBusy(name: string, on: boolean): void {
  const count = (busyCounts.get(name) ?? 0) + (on ? 1 : -1);
  if (count > 0) busyCounts.set(name, count);
  else busyCounts.delete(name);
}

/** Runs the task and is busy until it has ended, well or badly. */
export async function runBusy<T>(name: string, task: () => Promise<T>): Promise<T> {
  markBusy(name, true);
  try {
    return await task();
  } finally {
    markBusy(name, false);
  }
}

/** Whether work of this name is under way, or any at all. */
export function isBusy(name?: string): boolean {
  return name === undefined ? busyCounts.size > 0 : busyCounts.has(name);
}
