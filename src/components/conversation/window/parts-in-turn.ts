import { startTransition, useEffect, useState } from "react";
import { whenIdle } from "@/platform/cleanup";

/** Of a window: its header, its lower line, the feed. */
const ALL_PARTS = 3;
const WITHIN_MS = 1000;
const WITHOUT_IDLE_MS = 50;

/**
 * How many of a window's parts are drawn. One that is looked at has all of them at once; one that stands ready unseen
 * gets them one after the other, while the page has nothing else to do.
 */
export function usePartsInTurn(isActive: boolean): number {
  const [count, setCount] = useState(isActive ? ALL_PARTS : 0);
  if (isActive && count < ALL_PARTS) setCount(ALL_PARTS);
  useEffect(() => {
    if (count === ALL_PARTS) return;
    return whenIdle(WITHIN_MS, WITHOUT_IDLE_MS, () => startTransition(() => setCount(count + 1)));
  }, [count]);
  return count;
}
