import type { Point } from "@/platform/point";
/** How a picture is placed: its scale, and how far it is moved, in pixels. */
export interface Placement extends Point {
  scale: number;
}

/** The placement at another scale that leaves what lies under the point where it is. */
export function zoomAbout(point: Point, from: Placement, scale: number): Placement {
  const ratio = scale / from.scale;
  return { scale, x: point.x - (point.x - from.x) * ratio, y: point.y - (point.y - from.y) * ratio };
}

export const limit = (value: number, least: number, most: number): number =>
  Math.min(most, Math.max(least, value));

/** How far two points lie apart, for the ratio of a pinch: never 0. */
export const pinchDistance = (a: Point, b: Point): number => Math.hypot(a.x - b.x, a.y - b.y) || 1;

export const middleOf = (a: Point, b: Point): Point => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 });
