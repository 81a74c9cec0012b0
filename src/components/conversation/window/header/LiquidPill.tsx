import "./liquid.css";
import { type ReactNode, useLayoutEffect, useRef } from "react";
import { classes } from "@/components/kit";
import { prefersReducedMotion } from "@/platform/motion";
import { type LiquidPillSize, type PillRoom, pillSizeFor, wobbleFor } from "./pill-size";

const WOBBLE_MS = 620;

interface LiquidPillProps extends Partial<PillRoom> {
  children: ReactNode;
  /** Without it the pill is no button. */
  onClick?: () => void;
  title?: string;
  /** Over what lies below it, instead of pushing that away. */
  growDown?: boolean;
  className?: string;
}

/** A pill that follows the size of what it holds, and wobbles as it does. */
export function LiquidPill({
  children,
  onClick,
  title,
  minWidth = 120,
  minHeight = 0,
  padX = 20,
  padY = 5,
  growDown = false,
  className,
}: LiquidPillProps) {
  const slot = useRef<HTMLDivElement>(null);
  const pill = useRef<HTMLButtonElement & HTMLDivElement>(null);
  const content = useRef<HTMLSpanElement>(null);
  const isButton = onClick !== undefined;

  // biome-ignore lint/correctness/useExhaustiveDependencies: a pill that becomes a button is another element
  useLayoutEffect(() => {
    const [place, shape] = [slot.current!, pill.current!];
    let size: LiquidPillSize | null = null;
    let frame = 0;
    // written by hand: a render would come a frame too late
    const observer = new ResizeObserver(([entry]) => {
      const [box] = entry!.borderBoxSize;
      const next = pillSizeFor(
        { w: box!.inlineSize, h: box!.blockSize },
        { minWidth, minHeight, padX, padY },
      );
      if (size?.w === next.w && size.h === next.h) return;
      place.style.width = `${next.w}px`;
      shape.style.width = `${next.w}px`;
      shape.style.height = `${next.h}px`;
      const wobble = size && wobbleFor(size, next);
      if (wobble && !prefersReducedMotion())
        shape.animate?.(wobble, { duration: WOBBLE_MS, easing: "ease-out" });
      // the first size doesn't grow out of nothing
      if (!size) frame = requestAnimationFrame(() => shape.classList.add("liquid-pill-moving"));
      size = next;
    });
    observer.observe(content.current!);
    return () => {
      observer.disconnect();
      cancelAnimationFrame(frame);
    };
  }, [isButton, minWidth, minHeight, padX, padY]);

  // room for two lines of large text
  const leastHeight = `min(${minHeight / 16}rem, ${minHeight * 1.8}px)`;
  const look = classes(
    "grid place-items-center overflow-hidden",
    growDown && "absolute top-0 left-0",
    className,
  );
  const inner = (
    <span ref={content} className="block w-max">
      {children}
    </span>
  );
  return (
    <div
      ref={slot}
      className="relative max-w-full"
      style={{ width: minWidth, ...(growDown && { height: leastHeight }) }}
    >
      {isButton ? (
        <button
          ref={pill}
          type="button"
          title={title}
          onClick={onClick}
          style={{ minHeight: leastHeight }}
          className={classes("press", look)}
        >
          {inner}
        </button>
      ) : (
        <div ref={pill} style={{ minHeight: leastHeight }} className={look}>
          {inner}
        </div>
      )}
    </div>
  );
}
