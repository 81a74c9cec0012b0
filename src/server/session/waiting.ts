import { after } from "@/platform/cleanup";

/** A database that another tab holds open can keep a wipe waiting for ever. */
export const PATIENCE_MS = 5000;

/** The work's result, or undefined when it takes too long; the work itself goes on. */
export function atMost<T>(work: Promise<T>): Promise<T | undefined> {
  let stop = () => {};
  const tooLong = new Promise<undefined>((resolve) => {
    stop = after(PATIENCE_MS, () => resolve(undefined));
  });
  return Promise.race([work, tooLong]).finally(() => stop());
}
