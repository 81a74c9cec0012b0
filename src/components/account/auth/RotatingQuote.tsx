/*
 * Shows the quotes one after another in an order shuffled once per mount. An interval starts the
 * fade-out, and a timeout then swaps the text and fades it in again.
 */
import { useEffect, useState } from "react";
import { classes } from "@/components/kit";
import { after, Cleanup, every } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { prefersReducedMotion } from "@/platform/motion";
import { QUOTES } from "./quotes";

const QUOTE_MS = 5200;
/**
 * Has to equal the 320ms in the class below: a shorter wait would swap the text while it can still
 * be seen.
 */
const FADE_MS = 320;

function shuffle<T>(items: readonly T[]): T[] {
  // Works on a copy, so the shared list keeps its order.
  const shuffled = [...items];
  for (let last = shuffled.length - 1; last > 0; last--) {
    // Drawing from the places up to and including last makes all orders equally likely: with three
    // items, first one of 0 to 2, then one of 0 to 1.
    const other = Math.floor(Math.random() * (last + 1));
    [shuffled[last], shuffled[other]] = [shuffled[other]!, shuffled[last]!];
  }
  return shuffled;
}

/** A line that changes every few seconds. */
export function RotatingQuote({ className }: { className?: string }) {
  const t = useT();
  const [quotes] = useState(() => shuffle(QUOTES));
  const [turn, setTurn] = useState(0);
  const [isFaded, setFaded] = useState(false);

  useEffect(() => {
    const cleanup = new Cleanup();
    let stopFade = () => {};
    const showNext = () => {
      setTurn((current) => current + 1);
      setFaded(false);
    };
    cleanup.add(
      every(QUOTE_MS, () => {
        if (prefersReducedMotion()) return showNext();
        setFaded(true);
        stopFade = after(FADE_MS, showNext);
      }),
    );
    // Wrapped in a function so that the latest stopFade is looked up at cleanup, not the empty one
    // from the start.
    cleanup.add(() => stopFade());
    return () => cleanup.run();
  }, []);

  return (
    <p
      className={classes(
        "transition-opacity duration-[320ms] ease-in-out",
        isFaded && "opacity-0",
        className,
      )}
    >
      {/* no line begins with a dash */}
      {t(quotes[turn % quotes.length]!).replaceAll(" —", "\u00a0—")}
    </p>
  );
}
