/** What touches mean. The numbers are the feel of the list: changing one changes it everywhere. */

export const LONG_PRESS_MS = 450;
export const SECTION_LONG_PRESS_MS = 550;
/** A finger that moved further than this neither taps nor presses. */
export const STILL_PX = 10;
/** How far an open row is shifted: the width of its button. */
const OPEN_SHIFT_PX = 80;
/** From here on the finger takes hold of the open chat's pane, not of the row under it. */
export const EDGE_ZONE_PX = 24;

const OPENING_PX = 45;
const CLOSING_PX = 25;

/** To which side a row has been pulled: its buttons show on the other. */
export type RowSide = "left" | "right";

export interface Travel {
  dx: number;
  dy: number;
}

export const hasMoved = ({ dx, dy }: Travel): boolean => Math.abs(dx) > STILL_PX || Math.abs(dy) > STILL_PX;
export const isHorizontal = ({ dx, dy }: Travel): boolean => Math.abs(dx) > 1.5 * Math.abs(dy);

/** How a row stands after the finger has left it. */
export function sideAfterTouch(side: RowSide | null, travel: Travel): RowSide | null {
  const { dx } = travel;
  if (!isHorizontal(travel)) return side;
  if (dx < -OPENING_PX) return "left";
  if (dx > OPENING_PX && side !== "left") return "right";
  if (dx > CLOSING_PX && side === "left") return null;
  if (dx < -CLOSING_PX && side === "right") return null;
  return side;
}

/** Where the row stands under the moving finger; beyond its button it follows ever less. */
export function shiftUnderFinger(side: RowSide | null, dx: number, sides: readonly RowSide[]): number {
  const start = side === null ? 0 : side === "left" ? -OPEN_SHIFT_PX : OPEN_SHIFT_PX;
  const wanted = start + dx;
  const reach = sides.includes(wanted < 0 ? "left" : "right") ? OPEN_SHIFT_PX : 0;
  const beyond = Math.max(0, Math.abs(wanted) - reach);
  return Math.sign(wanted) * (Math.min(Math.abs(wanted), reach) + beyond / (1 + beyond / 24));
}
