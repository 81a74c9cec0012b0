/*
 * Draws an enlarged note's progress along its triangular rim and lets a finger seek on it.
 * useRimSeek turns pointer positions into a fraction of the rim and keeps it in a ref, which
 * RimProgress reads on each animation frame in place of the played share. The video itself jumps
 * only on release, through seekVideoNote.
 */
import { type PointerEvent, useEffect, useRef, useState } from "react";
import { roundedTrianglePath } from "@/components/media/triangle";
import { seekVideoNote, sharedNoteVideo } from "./player";
import { rimFraction, sampleRim } from "./rim";

const KNOB_PX = { resting: 7, held: 9 };
/** An empty line has no end to put its round cap on. */
const LEAST = 0.001;
const TAP_PAUSE_MS = 400;

/** Seeking along the rim of an enlarged note: handlers for its box, and where the finger is. */
export function useRimSeek(active: boolean, size: number, flip: boolean, duration: number) {
  // Sampled once per outline, so that a move needn't measure the path again.
  const points = useRef<DOMPoint[]>([]);
  /** 0 to 1 while the finger is down; read with each frame. */
  const sought = useRef<number | null>(null);
  const [isSeeking, setSeeking] = useState(false);
  // Before the first seek no click can count as following one.
  const endedAt = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    points.current = active ? sampleRim(size, flip) : [];
  }, [active, size, flip]);

  const fractionAt = ({ currentTarget, clientX, clientY }: PointerEvent) => {
    const { left, top } = currentTarget.getBoundingClientRect();
    return rimFraction(points.current, clientX - left, clientY - top);
  };
  // A release seeks: at 0.25 of a 40-second note it jumps to 10 s. A cancelled gesture only drops
  // the fraction, and the line returns to the played time.
  const end = (event: PointerEvent, seeks: boolean) => {
    if (sought.current === null) return;
    event.stopPropagation();
    if (seeks) {
      seekVideoNote(sought.current * duration);
      endedAt.current = event.timeStamp;
    }
    sought.current = null;
    setSeeking(false);
  };
  const handlers = {
    onPointerDown: (event: PointerEvent) => {
      // Without a fraction the press isn't a seek and goes on as an ordinary tap.
      const fraction = event.button === 0 ? fractionAt(event) : null;
      if (fraction === null) return;
      event.stopPropagation();
      // The finger may then leave the box without ending the seek.
      event.currentTarget.setPointerCapture(event.pointerId);
      sought.current = fraction;
      setSeeking(true);
    },
    onPointerMove: (event: PointerEvent) => {
      // Where the finger gives no fraction, the last one holds.
      if (sought.current !== null) sought.current = fractionAt(event) ?? sought.current;
    },
    onPointerUp: (event: PointerEvent) => end(event, true),
    onPointerCancel: (event: PointerEvent) => end(event, false),
  };
  return {
    handlers: active ? handlers : undefined,
    sought,
    isSeeking,
    /** The click that follows the finger's release isn't a tap on the note. */
    hasJustSought: (event: { timeStamp: number }) => event.timeStamp - endedAt.current < TAP_PAUSE_MS,
  };
}

interface RimProgressProps {
  size: number;
  flip: boolean;
  duration: number;
  /**
   * A ref's object, not a number, so dragging redraws the line without rendering React again.
   */
  sought: { current: number | null };
  isSeeking: boolean;
}

/** How far the note has played, drawn along its rim. */
export function RimProgress({ size, flip, duration, sought, isSeeking }: RimProgressProps) {
  const line = useRef<SVGPathElement>(null);
  const knob = useRef<SVGCircleElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another outline is measured anew
  useEffect(() => {
    const path = line.current;
    if (!path) return;
    const length = path.getTotalLength();
    const video = sharedNoteVideo();
    let frame = 0;
    // No fraction is negative, so the first frame after each new measurement is drawn.
    let drawn = -1;
    const draw = () => {
      // Asked for before the early return below, or the loop would end at the first unchanged
      // frame.
      frame = requestAnimationFrame(draw);
      // An unknown duration of 0 would divide by zero; the clamp holds when playback runs past the
      // stated length.
      const played = Math.min(1, Math.max(0, video.currentTime / (duration || 1)));
      const fraction = Math.max(LEAST, sought.current ?? played);
      if (fraction === drawn) return;
      drawn = fraction;
      // One dash of the played length, then a gap long enough for the rest: for a rim of 300 at
      // 0.25 this is "75 300".
      path.style.strokeDasharray = `${fraction * length} ${length}`;
      const { x, y } = path.getPointAtLength(fraction * length);
      knob.current?.setAttribute("transform", `translate(${x} ${y})`);
    };
    draw();
    return () => cancelAnimationFrame(frame);
  }, [size, flip, duration, sought]);

  const outline = roundedTrianglePath(size, size, flip);
  return (
    <svg
      aria-hidden
      width={size}
      height={size}
      viewBox={`0 0 ${size} ${size}`}
      fill="none"
      stroke="#fff"
      strokeWidth={3}
      className="pointer-events-none absolute inset-0 overflow-visible"
    >
      <path d={outline} strokeOpacity={0.35} />
      <path ref={line} d={outline} strokeLinecap="round" />
      <circle
        ref={knob}
        r={isSeeking ? KNOB_PX.held : KNOB_PX.resting}
        fill="#fff"
        stroke="none"
        className="drop-shadow-[0_1px_3px_rgb(0_0_0/0.45)] transition-[r] duration-150"
      />
    </svg>
  );
}
