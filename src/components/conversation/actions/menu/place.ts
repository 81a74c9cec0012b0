import type { ScreenRoom } from "@/components/kit";

/** Where the parts around a lifted message stand, in pixels of the window. */

const ITEM_PX = 44;
const PANEL_PADDING_PX = 12;
const DIVIDER_PX = 9;
const GAP_PX = 8;
const MARGIN_PX = 12;
const MENU_WIDTH_PX = 260;
const LOWEST_COPY_PX = 40;
const BAR_HEIGHT_PX = 48;
const REACTION_PX = 44;
const MORE_PX = 40;

export interface LiftedPlace {
  /** Where the message stands, and where its copy goes. */
  from: number;
  top: number;
  left: number;
  width: number;
  height: number;
  /** The copy shows only a part of the message. */
  clipped: boolean;
  menuTop: number;
  menuLeft: number;
  menuW: number;
  /** The room that is left for the menu; a higher one scrolls. */
  menuMaxHeight: number;
  barTop: number;
  barLeft: number;
  barW: number;
}

export interface Needs {
  isOwn: boolean;
  items: number;
  hasDivider: boolean;
  reactions: number;
  /** As measured: larger text makes higher entries. */
  menuHeight?: number;
}

const within = (left: number, width: number, room: ScreenRoom): number =>
  Math.max(MARGIN_PX, Math.min(left, room.width - MARGIN_PX - width));

export function placeLifted(
  bubble: Pick<DOMRect, "top" | "left" | "width" | "height">,
  room: ScreenRoom,
  { isOwn, items, hasDivider, reactions, menuHeight = 0 }: Needs,
): LiftedPlace {
  const menu = Math.max(menuHeight, items * ITEM_PX + PANEL_PADDING_PX + (hasDivider ? DIVIDER_PX : 0));
  const highestTop = room.insetTop + MARGIN_PX + BAR_HEIGHT_PX + GAP_PX;
  const lowestBottom = room.height - room.insetBottom - MARGIN_PX - menu - GAP_PX;
  const height = Math.max(LOWEST_COPY_PX, Math.min(bubble.height, lowestBottom - highestTop));
  const top = Math.max(highestTop, Math.min(bubble.top, lowestBottom - height));
  const widest = room.width - 2 * MARGIN_PX;
  const menuW = Math.min(MENU_WIDTH_PX * room.textScale, widest);
  const barW = Math.min(reactions * REACTION_PX + MORE_PX + PANEL_PADDING_PX, widest);
  const beside = (width: number) =>
    within(isOwn ? bubble.left + bubble.width - width : bubble.left, width, room);
  const menuTop = top + height + GAP_PX;
  return {
    from: bubble.top,
    top,
    left: bubble.left,
    width: bubble.width,
    height,
    clipped: height < bubble.height - 1,
    menuTop,
    menuLeft: beside(menuW),
    menuW,
    menuMaxHeight: room.height - room.insetBottom - MARGIN_PX - menuTop,
    barTop: top - GAP_PX - BAR_HEIGHT_PX,
    barLeft: beside(barW),
    barW,
  };
}
