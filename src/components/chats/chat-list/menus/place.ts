import type { ScreenRoom } from "@/components/kit";

/** Where menus stand, in pixels of the window. */

const ITEM_PX = 44;
const GAP_PX = 8;
const MARGIN_PX = 12;
/** Padding of the panel, and the divider under a submenu's first row. */
const PANEL_EXTRA_PX = 12 + 28;
const MIN_PEEK_PX = 140;
const MAX_PEEK_PX = 380;
const MENU_WIDTH_PX = 300;

export interface LiftedPlace {
  /** Where the row stands now, and where its lifted copy goes. */
  from: number;
  top: number;
  left: number;
  width: number;
  height: number;
  peekHeight: number;
  menuTop: number;
  menuLeft: number;
  menuW: number;
  /** The room that is left for the menu; a higher one scrolls. */
  menuMaxHeight: number;
}

/** Rows of the longest level: opening a submenu must not push the menu off the screen. */
export const longestLevel = (items: ReadonlyArray<{ sub?: readonly unknown[] }>): number =>
  Math.max(items.length, ...items.map(({ sub }) => (sub ? sub.length + 1 : 0)));

interface MenuNeeds {
  menuRows: number;
  /** As measured: larger text makes higher rows. */
  itemHeight?: number;
  hasPeek: boolean;
}

export function placeLifted(
  row: Pick<DOMRect, "top" | "left" | "width" | "height">,
  room: ScreenRoom,
  { menuRows, itemHeight = ITEM_PX, hasPeek }: MenuNeeds,
): LiftedPlace {
  const { insetTop, insetBottom, textScale } = room;
  const menuHeight = menuRows * itemHeight + PANEL_EXTRA_PX * textScale;
  const below = menuHeight + GAP_PX + row.height;
  const peekRoom = room.height - insetBottom - insetTop - 2 * MARGIN_PX - below;
  const peekHeight = hasPeek && peekRoom >= MIN_PEEK_PX ? Math.min(MAX_PEEK_PX, peekRoom) : 0;
  const lowestTop = room.height - insetBottom - MARGIN_PX - below - peekHeight;
  const top = Math.max(insetTop + MARGIN_PX, Math.min(row.top, lowestTop));
  const menuW = Math.min(MENU_WIDTH_PX * textScale, room.width - 2 * MARGIN_PX);
  const menuTop = top + row.height + peekHeight + GAP_PX;
  return {
    from: row.top,
    top,
    left: row.left,
    width: row.width,
    height: row.height,
    peekHeight,
    menuTop,
    menuLeft: Math.max(MARGIN_PX, Math.min(row.left + MARGIN_PX, room.width - MARGIN_PX - menuW)),
    menuW,
    menuMaxHeight: room.height - insetBottom - MARGIN_PX - menuTop,
  };
}
