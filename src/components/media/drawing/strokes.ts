import type { Point } from "@/platform/point";

/** One line of the brush or the eraser, in pixels of the surface it is painted on. */
export interface Stroke {
  color: string;
  width: number;
  erase: boolean;
  /** At least the first one. */
  points: Point[];
}

export const COLORS = [
  "#ffffff",
  "#0a0a0a",
  "#ff3b30",
  "#ff9500",
  "#ffd60a",
  "#30d158",
  "#0a84ff",
  "#bf5af2",
] as const;
export type StrokeColor = (typeof COLORS)[number];

/** Paints the stroke, or its tail from one point on, joined to the point before. */
export function drawStroke(
  pen: CanvasRenderingContext2D,
  { color, width, erase, points }: Stroke,
  from = 0,
): void {
  const [first, ...others] = points.slice(Math.max(0, from - 1));
  if (!first) return;
  pen.save();
  pen.globalCompositeOperation = erase ? "destination-out" : "source-over";
  pen.strokeStyle = color;
  pen.fillStyle = color;
  pen.lineWidth = width;
  pen.lineCap = "round";
  pen.lineJoin = "round";
  pen.beginPath();
  if (others.length === 0) {
    pen.arc(first.x, first.y, width / 2, 0, 2 * Math.PI);
    pen.fill();
  } else {
    pen.moveTo(first.x, first.y);
    for (const { x, y } of others) pen.lineTo(x, y);
    pen.stroke();
  }
  pen.restore();
}
