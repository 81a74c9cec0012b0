import type { PointerEvent } from "react";
import type { Point } from "@/platform/point";
import type { EditedPhoto } from "./EditedPhoto";
import type { Stroke } from "./strokes";

/**
 * Draws on the photo under the finger; the screen follows without a new drawing of the page. The brush's width is in
 * pixels of the screen.
 */
export function useStrokes(
  photo: EditedPhoto | null,
  paint: () => void,
  onEnd: () => void,
  brush: Omit<Stroke, "points">,
) {
  const locate = ({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>): Point & { k: number } => {
    const { left, top, width } = currentTarget.getBoundingClientRect();
    const k = photo && width ? photo.width / width : 1;
    return { x: (clientX - left) * k, y: (clientY - top) * k, k };
  };
  const release = ({ pointerId }: PointerEvent) => {
    photo?.strokes.end(pointerId);
    onEnd();
  };
  return {
    onPointerDown: (event: PointerEvent<HTMLElement>) => {
      if (!photo) return;
      event.currentTarget.setPointerCapture(event.pointerId);
      const { k, ...point } = locate(event);
      photo.strokes.begin(event.pointerId, { ...brush, width: brush.width * k }, point);
      paint();
    },
    onPointerMove: (event: PointerEvent<HTMLElement>) => {
      const { x, y } = locate(event);
      if (photo?.strokes.extend(event.pointerId, [{ x, y }])) paint();
    },
    onPointerUp: release,
    onPointerCancel: release,
  };
}
