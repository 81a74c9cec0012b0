import type { Point } from "@/platform/point";

export const EDGE_PX = 8;

/** The menu's upper left corner. */
export interface MenuCorner {
  left: number;
  top: number;
}

/** At the pointer, as far as the room that the menu needs lets it. */
export function placeAtPointer(
  point: Point,
  room: { width: number; height: number },
  needed: { width: number; height: number },
): MenuCorner {
  return {
    left: Math.max(EDGE_PX, Math.min(point.x, room.width - needed.width)),
    top: Math.max(EDGE_PX, Math.min(point.y, room.height - needed.height)),
  };
}
