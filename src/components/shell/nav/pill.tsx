import { type CSSProperties, useEffect, useRef, useState } from "react";
import { classes } from "@/components/kit";
import { isMotionReduced } from "@/platform/motion";

/** Every screen mounts its own bar: the next one starts its pill where the last one's stood. */
let lastIndex = -1;

/** The tab that the pill stands behind, and the bar's style for it. Follows a frame later, so that it glides. */
export function usePill(active: number, count: number) {
  const [wanted, setWanted] = useState(lastIndex >= 0 ? lastIndex : active);
  useEffect(() => {
    if (active < 0) return;
    const frame = requestAnimationFrame(() => {
      lastIndex = active;
      setWanted(active);
    });
    return () => cancelAnimationFrame(frame);
  }, [active]);
  // the other bar may have had more tabs
  const index = Math.min(wanted, count - 1);
  return { index, style: { "--n": count, "--i": index } as CSSProperties };
}

const TRAVEL = { duration: 340, easing: "cubic-bezier(0.32, 0.72, 0, 1)" };
const STRETCH = { across: ["1", "1.16 0.9", "1"], down: ["1", "0.9 1.16", "1"] };

/** Lies behind its tab, in a box with the tabs alone; stretches like a drop while it travels. */
export function Pill({ index, way }: { index: number; way: keyof typeof STRETCH }) {
  const pill = useRef<HTMLSpanElement>(null);
  const stoodAt = useRef(index);
  useEffect(() => {
    if (stoodAt.current === index) return;
    stoodAt.current = index;
    if (!isMotionReduced()) pill.current?.animate({ scale: STRETCH[way] }, TRAVEL);
  }, [index, way]);
  if (index < 0) return null;
  return (
    <span
      ref={pill}
      aria-hidden
      data-pill
      className={classes(
        "absolute top-0 left-0 rounded-pill bg-accent transition-transform duration-(--transition-duration-screen) ease-screen",
        way === "across"
          ? "h-full w-[calc(100%/var(--n))] translate-x-[calc(var(--i)*100%)]"
          : "h-[calc(100%/var(--n))] w-full translate-y-[calc(var(--i)*100%)]",
      )}
    />
  );
}
