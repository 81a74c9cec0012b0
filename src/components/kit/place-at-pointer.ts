export const EDGE_PX = 8;

/** At the pointer, as far as the room that the menu needs lets it. */
export function placeAtPointer(
  point: { x: number; y: number },
  room: { width: number; height: number },
  needed: { width: number; height: number },
): { left: number; top: number } {
  return {
    left: Math.max(EDGE_PX, Math.min(point.x, room.width - needed.width)),
    top: Math.max(EDGE_PX, Math.min(point.y, room.height - needed.height)),
  };
}
