/*
 * Plays a video in a full-screen layer that closes by Escape, by its button, by a tap beside the
 * video or by a long or quick enough drag, as isThrownAway decides. A ref keeps where and when the
 * press began, the state keeps how far it has gone, and dragLook turns that offset into the
 * backdrop, the video's transform and the button's opacity. Events are stopped here since React
 * passes them up the component tree, even out of a portal.
 */
import { type PointerEvent, type SyntheticEvent, useRef, useState } from "react";
import { FullScreenLayer, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { dragLook, followDrag, isThrownAway, mayDrag } from "./dragging";

const RETURN = "180ms cubic-bezier(0.2, 0.8, 0.2, 1)";
const stop = (event: SyntheticEvent) => event.stopPropagation();

interface FullscreenVideoProps {
  src: string;
  poster?: string;
  onClose: () => void;
}

/** A video over everything. The window behind it hears nothing of the taps and keys in here. */
export function FullscreenVideo({ src, poster, onClose }: FullscreenVideoProps) {
  const t = useT();
  const press = useRef<{ pointer: number; y: number; at: number } | null>(null);
  // Null while nothing is dragged. The transitions are on only then, so the video glides back
  // after a release but follows the pointer without delay.
  const [offset, setOffset] = useState<number | null>(null);

  const look = dragLook(offset ?? 0);
  const isFree = offset === null;

  const begin = (event: PointerEvent) => {
    event.stopPropagation();
    // A second finger is ignored while the first is down, or it would replace the starting point.
    if (press.current || !mayDrag(event, window.innerHeight)) return;
    press.current = { pointer: event.pointerId, y: event.clientY, at: event.timeStamp };
  };
  const follow = (event: PointerEvent) => {
    const { current } = press;
    // Without a press this compares undefined with the pointer's id, so plain mouse moves end here
    // too.
    if (current?.pointer !== event.pointerId) return;
    setOffset((last) => followDrag(last, event.clientY - current.y));
  };
  const end = (event: PointerEvent) => {
    const { current } = press;
    if (current?.pointer !== event.pointerId) return;
    press.current = null;
    setOffset(null);
    // A cancelled pointer has no dependable position, so the last drawn offset counts. A release
    // adds its own: pressed at 300 and let go at 420, followDrag gets 120. The setOffset above
    // doesn't change `offset` within this call.
    const last = event.type === "pointercancel" ? offset : followDrag(offset, event.clientY - current.y);
    if (isThrownAway(last, event.timeStamp - current.at)) onClose();
  };

  return (
    <FullScreenLayer
      label={t("Видео")}
      onCancel={onClose}
      level="viewer"
      onEscapeKeyDown={(event) => event.stopPropagation()}
      onClick={(event) => {
        event.stopPropagation();
        onClose();
      }}
      onDoubleClick={stop}
      onContextMenu={stop}
      onPointerDown={begin}
      onPointerMove={follow}
      onPointerUp={end}
      onPointerCancel={end}
      style={{
        backgroundColor: `rgb(0 0 0 / ${look.backdrop})`,
        transition: isFree ? "background-color 180ms ease-out" : "none",
      }}
      // the browser would take the drag for scrolling
      className="touch-none items-center justify-center"
    >
      <video
        src={src}
        poster={poster}
        controls
        autoPlay
        playsInline
        onClick={stop}
        style={{ transform: look.video, transition: isFree ? `transform ${RETURN}` : "none" }}
        className="max-h-dvh w-full object-contain"
      />
      <button
        type="button"
        aria-label={t("Закрыть")}
        onClick={(event) => {
          event.stopPropagation();
          onClose();
        }}
        style={{ opacity: look.close, transition: isFree ? `opacity ${RETURN}` : "none" }}
        className="press touch-area absolute top-[calc(var(--sat)+0.5rem)] left-3 grid size-10 place-items-center rounded-pill bg-black/55 text-white"
      >
        <MaskIcon name="close" size={20} />
      </button>
    </FullScreenLayer>
  );
}
