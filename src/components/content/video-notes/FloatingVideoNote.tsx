/*
 * Shows the current note in a small triangle fixed to the corner and turns pointer gestures into
 * player commands. A press is remembered in a ref, moves turn it into a drag held in state, and
 * the release decides between a tap, a return to the corner and a throw. The picture and clock
 * come from the shared player, so this component holds nothing but the gesture.
 */
import { type PointerEvent, useEffect, useRef, useState } from "react";
import { MaskIcon } from "@/components/kit";
import { innerTriangle, RIM_PX, TriangleFrame, triangleClip } from "@/components/media/triangle";
import { after } from "@/platform/cleanup";
import { standing } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import type { Point } from "@/platform/point";
import { flightOf, isDragged, isFlung, opacityAt } from "./flinging";
import { PlaySign, TimePill } from "./marks";
import { formatNoteTime, stopVideoNote, toggleVideoNote } from "./player";
import { useVideoNoteSelector } from "./state";
import { useNoteVideoHost } from "./useNoteVideoHost";

const SIZE_PX = 112;
const MOVE_MS = 160;
const HOME: Point = { x: 0, y: 0 };

/**
 * Only a moved window has an offset; a resting one is drawn at HOME.
 */
type NoteSpot = { state: "resting" } | { state: "dragged" | "flung"; offset: Point };

/** The playing note while its message isn't on screen: a tap pauses it, a throw ends it. */
export default function FloatingVideoNote() {
  const t = useT();
  const note = useVideoNoteSelector((state) => state.note);
  const isPlaying = useVideoNoteSelector((state) => state.playing);
  const clock = useVideoNoteSelector((state) => formatNoteTime(state.time));
  // Where and when the press began. It is a ref, as a press alone changes nothing on screen.
  const press = useRef<{ pointer: number; x: number; y: number; at: number } | null>(null);
  const [spot, setSpot] = useState<NoteSpot>({ state: "resting" });
  const flip = note?.flip ?? false;
  const clip = triangleClip(innerTriangle(SIZE_PX, RIM_PX, flip).size, flip);
  const host = useNoteVideoHost(true, { fit: "cover", clip });
  const isFlying = spot.state === "flung";
  // The stop waits as long as the transition lasts, so the picture is still there while the window
  // flies off and fades.
  useEffect(() => {
    if (isFlying) return after(MOVE_MS, stopVideoNote);
  }, [isFlying]);

  const begin = (event: PointerEvent) => {
    // One pointer at a time: a second finger, another mouse button or a press during the flight is
    // ignored.
    if (press.current || isFlying || event.button !== 0) return;
    press.current = {
      pointer: event.pointerId,
      x: event.clientX,
      y: event.clientY,
      at: event.timeStamp,
    };
    // Keeps moves and the release coming here when the pointer gets ahead of the window.
    event.currentTarget.setPointerCapture(event.pointerId);
  };
  const offsetOf = (event: PointerEvent): Point | null =>
    press.current?.pointer === event.pointerId
      ? { x: event.clientX - press.current.x, y: event.clientY - press.current.y }
      : null;
  const follow = (event: PointerEvent) => {
    const offset = offsetOf(event);
    // Once dragged it stays dragged, so coming back to within 6 px of the start doesn't turn the
    // gesture into a tap.
    if (offset && (spot.state === "dragged" || isDragged(offset))) setSpot({ state: "dragged", offset });
  };
  const end = (event: PointerEvent) => {
    const offset = offsetOf(event);
    if (!offset || !press.current) return;
    // For an offset of (30, 40), 50 px long, a release after 40 ms makes 1.25 px per ms and counts
    // as a throw, while 100 ms makes 0.5 and the window goes back. The throw's target is that
    // offset scaled by 600 / 50, so (360, 480).
    const elapsedMs = event.timeStamp - press.current.at;
    press.current = null;
    if (spot.state !== "dragged") toggleVideoNote();
    else if (isFlung(offset, elapsedMs)) setSpot({ state: "flung", offset: flightOf(offset) });
    else setSpot({ state: "resting" });
  };

  // Drives both the shift and the fading. The transition is off during a drag, or the window would
  // lag behind the finger.
  const offset = spot.state === "resting" ? HOME : spot.offset;
  return (
    // biome-ignore lint/a11y/useSemanticElements: it holds a button of its own
    <div
      ref={standing.note}
      role="button"
      tabIndex={0}
      aria-label={t("Видео-сообщение")}
      onPointerDown={begin}
      onPointerMove={follow}
      onPointerUp={end}
      onPointerCancel={end}
      onKeyDown={(event) => {
        if (event.key !== "Enter" && event.key !== " ") return;
        // Keeps the space key from scrolling the page.
        event.preventDefault();
        toggleVideoNote();
      }}
      style={{
        transform: `translate(${offset.x}px, ${offset.y}px)`,
        opacity: isFlying ? 0 : opacityAt(offset),
        transition:
          spot.state === "dragged" ? "none" : `transform ${MOVE_MS}ms ease-out, opacity ${MOVE_MS}ms`,
      }}
      className="fixed right-3 bottom-[calc(92px+var(--sab))] z-note touch-none"
    >
      <TriangleFrame size={SIZE_PX} flip={flip}>
        <div ref={host} className="absolute inset-0" />
        {!isPlaying && <PlaySign size={32} flip={flip} />}
        <TimePill text={clock} flip={flip} />
      </TriangleFrame>
      <button
        type="button"
        aria-label={t("Закрыть")}
        onPointerDown={(event) => event.stopPropagation()}
        onKeyDown={(event) => event.stopPropagation()}
        onClick={stopVideoNote}
        className="press touch-area absolute! -top-1 -right-1 hidden size-6 place-items-center rounded-pill bg-black/70 text-white wide:grid"
      >
        <MaskIcon name="close" size={13} />
      </button>
    </div>
  );
}
