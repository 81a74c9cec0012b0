import type { Point } from "@/platform/point";

/** A press that moves less is a tap. */
const DRAG_PX = 6;
const FAR_PX = 70;
const QUICK_PX_PER_MS = 0.6;
const FADE_PX = 320;
const FLIGHT_PX = 600;

export const isDragged = ({ x, y }: Point): boolean => Math.hypot(x, y) > DRAG_PX;

export const isFlung = ({ x, y }: Point, elapsedMs: number): boolean => {
  const distance = Math.hypot(x, y);
  return distance > FAR_PX || distance / Math.max(1, elapsedMs) > QUICK_PX_PER_MS;
};

export const opacityAt = ({ x, y }: Point): number => Math.max(0, 1 - Math.hypot(x, y) / FADE_PX);

/** Where it flies, on in the same direction. */
export function flightOf({ x, y }: Point): Point {
  const scale = FLIGHT_PX / (Math.hypot(x, y) || 1);
  return { x: x * scale, y: y * scale };
}
