import { after } from "@/platform/cleanup";

/** A database that another tab holds open can keep a wipe waiting for ever. */
const PATIENCE_MS = 5000;

/** Waits for the work's result, but not for ever: without one it goes on by itself. */
export function atMost<T>(work: Promise<T>): Promise<T | undefined> {
  let stop = () => {};
  const tooLong = new Promise<undefined>((resolve) => {
    stop = after(PATIENCE_MS, () => resolve(undefined));
  });
  return Promise.race([work, tooLong]).finally(() => stop());
}
