import "./liquid.css";
import { useEffect, useId, useState } from "react";
import { classes } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { prefersReducedMotion } from "@/platform/motion";

const LIQUID_TEXT_MS = 700;

interface LiquidTextProps {
  text: string;
  className?: string;
  /** Onto more lines where it is too long for one. */
  wrap?: boolean;
}

/** A short text; when it changes, the old one and the new one melt into each other. */
export function LiquidText({ text, className, wrap = false }: LiquidTextProps) {
  const filter = useId();
  const [shown, setShown] = useState({ text, leaving: null as string | null, changes: 0 });
  if (text !== shown.text) {
    const leaving = prefersReducedMotion() ? null : shown.text;
    setShown({ text, leaving, changes: shown.changes + 1 });
  }
  const { leaving, changes } = shown;
  const isChanging = leaving !== null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change has its own time
  useEffect(() => {
    if (isChanging) return after(LIQUID_TEXT_MS, () => setShown((held) => ({ ...held, leaving: null })));
  }, [isChanging, changes]);

  const line = wrap ? "text-balance" : "truncate";
  if (!isChanging) return <span className={classes("block", line, className)}>{text}</span>;
  return (
    <span
      className={classes("grid [&>*]:[grid-area:1/1]", className)}
      style={{ filter: `url("#${filter}")` }}
    >
      <span key={`out ${changes}`} aria-hidden className={classes("liquid-out block", line)}>
        {leaving}
      </span>
      <span key={`in ${changes}`} className={classes("liquid-in block", line)}>
        {text}
      </span>
      {/* where the soft edges of both overlap they become one drop */}
      <svg aria-hidden width="0" height="0" className="absolute">
        <filter id={filter}>
          <feColorMatrix values="1 0 0 0 0  0 1 0 0 0  0 0 1 0 0  0 0 0 16 -6" />
        </filter>
      </svg>
    </span>
  );
}
