import { useEffect, useRef, useState } from "react";
import { after } from "@/platform/cleanup";

/** A page that doesn't say when it is ready is shown this long after it has loaded. */
const UNCOVER_MS = 600;

/** Hides a page until there is something to see; each `frame` has a time of its own. */
export function useCover(frame: string) {
  const [isCovered, setCovered] = useState(true);
  const uncovering = useRef<(() => void) | undefined>(undefined);
  const uncover = () => setCovered(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another frame begins anew
  useEffect(
    () => () => {
      uncovering.current?.();
      uncovering.current = undefined;
    },
    [frame],
  );
  return {
    isCovered,
    uncover,
    cover: () => {
      uncovering.current?.();
      setCovered(true);
    },
    uncoverSoon: () => {
      // each page that the frame moves to loads, too: the first one counts
      uncovering.current ??= after(UNCOVER_MS, uncover);
    },
  };
}
