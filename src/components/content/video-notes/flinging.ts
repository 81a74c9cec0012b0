/** A press that moves less is a tap. */
const DRAG_PX = 6;
const FAR_PX = 70;
const QUICK_PX_PER_MS = 0.6;
const FADE_PX = 320;
const FLIGHT_PX = 600;

export interface Offset {
  x: number;
  y: number;
}

export const isDragged = ({ x, y }: Offset): boolean => Math.hypot(x, y) > DRAG_PX;

export const isFlung = ({ x, y }: Offset, elapsedMs: number): boolean => {
  const distance = Math.hypot(x, y);
  return distance > FAR_PX || distance / Math.max(1, elapsedMs) > QUICK_PX_PER_MS;
};

export const opacityAt = ({ x, y }: Offset): number => Math.max(0, 1 - Math.hypot(x, y) / FADE_PX);

/** Where it flies, on in the same direction. */
export function flightOf({ x, y }: Offset): Offset {
  const scale = FLIGHT_PX / (Math.hypot(x, y) || 1);
  return { x: x * scale, y: y * scale };
}
