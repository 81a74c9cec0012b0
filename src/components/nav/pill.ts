import { type CSSProperties, useEffect, useState } from "react";

/** Every screen mounts its own bar: the next one starts its pill where the last one's stood. */
let lastIndex = -1;

/** The pill's place as the style's `--n` and `--i`; it sets off to a new active tab with the next frame. */
export function usePill(active: number, count: number): CSSProperties {
  const [index, setIndex] = useState(lastIndex >= 0 ? lastIndex : active);
  useEffect(() => {
    if (active < 0) return;
    const frame = requestAnimationFrame(() => {
      lastIndex = active;
      setIndex(active);
    });
    return () => cancelAnimationFrame(frame);
  }, [active]);
  // the other bar may have had more tabs
  return { "--n": count, "--i": Math.min(index, count - 1) } as CSSProperties;
}
