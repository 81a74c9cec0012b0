const ends = new Map<string, Promise<unknown>>();

/**
 * Runs tasks of one name one after another: sent at the same time, two quick changes could arrive in the wrong order.
 */
export function inTurn<T>(name: string, task: () => Promise<T>): Promise<T> {
  const run = (ends.get(name) ?? Promise.resolve()).then(task);
  const end = run
    .catch(() => {})
    .finally(() => {
      if (ends.get(name) === end) ends.delete(name);
    });
  ends.set(name, end);
  return run;
}
