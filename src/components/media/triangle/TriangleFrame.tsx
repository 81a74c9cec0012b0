/*
 * Draws a triangular frame around its children: a shadow, a gradient rim and a smaller clipped
 * triangle that holds the content. The direction drawn is kept apart from the one asked for, so
 * outline, inset and mask all switch together in the middle of the turn. Size changes run as CSS
 * transitions and the turn as a scripted animation; with reduced motion both are dropped, though
 * the switch still waits for the timer. Given a click handler, the frame also works as a button.
 */
import { type KeyboardEvent, type MouseEvent, type ReactNode, useEffect, useRef, useState } from "react";
import { classes } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { isMotionReduced } from "@/platform/motion";
import { innerTriangle, triangleClip, triangleMaskImage } from "./outline";

export const RIM_PX = 3;
const SIZE_CHANGE = "300ms cubic-bezier(0.2, 0.8, 0.2, 1)";
const TURN = { middleMs: 180, endMs: 380 };
/** The outline is the same at every size, so one picture serves all of them. */
const MASKS = { up: triangleMaskImage(100, 100, false), down: triangleMaskImage(100, 100, true) };

/**
 * Two keyframes share the offset 180 / 380, about 0.47: the jump from 90 to -90 degrees happens
 * edge-on, so it is not seen, and the second half unfolds instead of going on round.
 */
const TURNING: Keyframe[] = [
  { transform: "perspective(40rem) rotateX(0deg)", easing: "ease-in" },
  { transform: "perspective(40rem) rotateX(90deg)", offset: TURN.middleMs / TURN.endMs },
  {
    transform: "perspective(40rem) rotateX(-90deg)",
    offset: TURN.middleMs / TURN.endMs,
    easing: "ease-out",
  },
  { transform: "perspective(40rem) rotateX(0deg)" },
];

/** The frame turns over, and points the other way from the moment in which only its edge is seen. */
function useTurn(flip: boolean) {
  const box = useRef<HTMLDivElement>(null);
  const shown = useRef(flip);
  const [isDown, setDown] = useState(flip);
  useEffect(() => {
    // True on mount, and when the flip is taken back before the middle: the cleanup has then
    // stopped the timer, so the ref still holds the old direction.
    if (flip === shown.current) return;
    const turn = isMotionReduced() ? null : box.current?.animate(TURNING, TURN.endMs);
    const stop = after(TURN.middleMs, () => {
      shown.current = flip;
      setDown(flip);
    });
    return () => {
      stop();
      turn?.cancel();
    };
  }, [flip]);
  return { box, isDown };
}

interface TriangleFrameProps {
  size: number;
  rim?: number;
  /** Points down. */
  flip?: boolean;
  className?: string;
  innerClassName?: string;
  onClick?: (event: MouseEvent | KeyboardEvent) => void;
  /** What a tap does, in words. */
  label?: string;
  children?: ReactNode;
}

/** The frame of video notes. */
export function TriangleFrame(props: TriangleFrameProps) {
  const { size, rim = RIM_PX, flip = false, className, innerClassName, onClick, label, children } = props;
  const { box, isDown } = useTurn(flip);
  const inner = innerTriangle(size, rim, isDown);
  // The picture is stretched to the box, so it follows the inner square while its size is in
  // transition.
  const mask = `url("${isDown ? MASKS.down : MASKS.up}") 0 0 / 100% 100% no-repeat`;
  const transition = (...properties: string[]) =>
    isMotionReduced() ? "none" : properties.map((property) => `${property} ${SIZE_CHANGE}`).join(", ");
  // The clip path is in pixels and does not scale with the element, so it needs its own transition
  // beside width and height.
  const outline = { clipPath: triangleClip(size, isDown), transition: transition("clip-path") };
  return (
    <div
      ref={box}
      data-flip={isDown ? "1" : undefined}
      {...(onClick && {
        role: "button",
        tabIndex: 0,
        "aria-label": label,
        onClick,
        onKeyDown: (event: KeyboardEvent) => {
          // Keys pressed in a focused child bubble up to here and must not trigger the frame.
          if (event.target !== event.currentTarget || (event.key !== "Enter" && event.key !== " ")) return;
          // Otherwise Space would also scroll the page.
          event.preventDefault();
          onClick(event);
        },
      })}
      style={{ width: size, height: size, transition: transition("width", "height") }}
      className={classes("relative shrink-0 select-none", className)}
    >
      {/* a clipped layer casts no shadow, its parent does */}
      <span className="absolute inset-0 drop-shadow-[0_3px_6px_rgb(0_0_0/0.3)]">
        <span style={outline} className="absolute inset-0 bg-black/25" />
      </span>
      <span
        style={outline}
        className="absolute inset-0 bg-[linear-gradient(160deg,hsl(var(--tri-rim)),hsl(var(--tri-rim-mid))_55%,hsl(var(--tri-rim-deep)))]"
      />
      <div
        style={{
          top: inner.top,
          left: inner.left,
          width: inner.size,
          height: inner.size,
          clipPath: triangleClip(inner.size, isDown),
          mask,
          WebkitMask: mask,
          transition: transition("top", "left", "width", "height", "clip-path"),
        }}
        className={classes("absolute overflow-hidden", innerClassName ?? "bg-black")}
      >
        {children}
        <span className="pointer-events-none absolute inset-0 bg-[linear-gradient(155deg,rgb(255_255_255/0.22),transparent_38%)]" />
      </div>
    </div>
  );
}
