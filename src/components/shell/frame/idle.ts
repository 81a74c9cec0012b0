import { after } from "@/platform/cleanup";

/** Acts when the page has nothing else to do, at the latest after `deadlineMs`; gives the undo. */
export function whenIdle(deadlineMs: number, withoutIdleMs: number, act: () => void): () => void {
  if (typeof requestIdleCallback !== "function") return after(withoutIdleMs, act); // Safari
  const request = requestIdleCallback(act, { timeout: deadlineMs });
  return () => cancelIdleCallback(request);
}
