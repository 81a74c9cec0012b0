/*
 * Draws the crop rectangle over a picture and turns pointer drags into new rectangles. It keeps
 * only the drag under way: the rectangle itself belongs to the parent, which gets each new one
 * through onChange and passes it back as the area. What a press takes hold of, and how the
 * rectangle follows, is worked out in the cropping module.
 */
import { type PointerEvent, useRef } from "react";
import { dragCrop, type Grip, gripAt, type Rectangle } from "./cropping";

interface CropFrameProps {
  picture: { width: number; height: number };
  /** In pixels of the picture as it is shown. */
  area: Rectangle;
  ratio: number | null;
  onChange: (area: Rectangle) => void;
}

const CORNERS = [
  "-top-0.5 -left-0.5 border-t-3 border-l-3",
  "-top-0.5 -right-0.5 border-t-3 border-r-3",
  "-bottom-0.5 -left-0.5 border-b-3 border-l-3",
  "-right-0.5 -bottom-0.5 border-r-3 border-b-3",
];

/** Lies exactly over the picture and darkens what will be cut away. */
export function CropFrame({ picture, area, ratio, onChange }: CropFrameProps) {
  // The pointer, the grip, and where pointer and rectangle were at the press; null between drags.
  const drag = useRef<{ pointer: number; grip: Grip; x: number; y: number; from: Rectangle } | null>(null);
  const press = (event: PointerEvent<HTMLElement>) => {
    const { left, top } = event.currentTarget.getBoundingClientRect();
    const grip = gripAt(area, { x: event.clientX - left, y: event.clientY - top });
    // A press that takes hold of nothing is ignored, and so is a second finger during a drag.
    if (!grip || drag.current) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    drag.current = { pointer: event.pointerId, grip, x: event.clientX, y: event.clientY, from: area };
  };
  const move = ({ pointerId, clientX, clientY }: PointerEvent) => {
    if (drag.current?.pointer !== pointerId) return;
    const { grip, x, y, from } = drag.current;
    // Reckoned from the rectangle at the press and the whole way since then, not from step to
    // step, so what one move rounds or limits doesn't add up in the next.
    onChange(dragCrop(from, grip, { x: clientX - x, y: clientY - y }, picture, ratio));
  };
  const release = ({ pointerId }: PointerEvent) => {
    // Another finger's release doesn't end the drag.
    if (drag.current?.pointer === pointerId) drag.current = null;
  };
  return (
    <div
      className="absolute inset-0 touch-none overflow-hidden"
      onPointerDown={press}
      onPointerMove={move}
      onPointerUp={release}
      onPointerCancel={release}
    >
      <div
        className="absolute cursor-move border border-white shadow-[0_0_0_4000px_rgb(0_0_0/60%)]"
        style={{ left: area.x, top: area.y, width: area.width, height: area.height }}
      >
        <div className="absolute inset-x-0 inset-y-1/3 border-y border-white/35" />
        <div className="absolute inset-x-1/3 inset-y-0 border-x border-white/35" />
        {CORNERS.map((corner) => (
          <span key={corner} className={`absolute size-5 border-white ${corner}`} />
        ))}
      </div>
    </div>
  );
}
