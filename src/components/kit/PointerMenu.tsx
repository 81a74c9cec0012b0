import { useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { type LongPressMenuItem, MenuPanel } from "./MenuPanel";
import { useOwnTaps } from "./own-taps";
import { EDGE_PX, type MenuCorner, placeAtPointer } from "./place-at-pointer";

const ROW_PX = 42;
const WIDTH_PX = 216;
const PADDING_PX = 16;

/** Long words and larger text make the menu larger than the room it was given. */
function keepInside(menu: HTMLElement, corner: MenuCorner): void {
  const within = (start: number, size: number, room: number) =>
    `${Math.max(EDGE_PX, Math.min(start, room - size - EDGE_PX))}px`;
  menu.style.left = within(corner.left, menu.offsetWidth, window.innerWidth);
  menu.style.top = within(corner.top, menu.offsetHeight, window.innerHeight);
}

interface PointerMenuProps {
  x: number;
  y: number;
  items: readonly LongPressMenuItem[];
  onClose: () => void;
  withKeyboard?: boolean;
  /** The least room that the menu gets; unless set, guessed from its rows. */
  needed?: { width: number; height: number };
}

/** A plain menu at the pointer, over a layer that covers the window and takes every tap beside the menu. */
export function PointerMenu(props: PointerMenuProps) {
  const { items, onClose } = props;
  const [openLabel, setOpenLabel] = useState<string | null>(null);
  const open = items.find(({ label, sub }) => sub && label === openLabel) ?? null;
  const rows = open?.sub ? open.sub.length + 1 : items.length;
  const needed = props.needed ?? { width: WIDTH_PX, height: rows * ROW_PX + PADDING_PX };
  const corner = placeAtPointer(props, { width: window.innerWidth, height: window.innerHeight }, needed);
  const menu = useRef<HTMLDivElement>(null);
  // each level has a size of its own
  useLayoutEffect(() => {
    if (menu.current) keepInside(menu.current, corner);
  });
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape closes the menu
    <div
      {...useOwnTaps()}
      className="fixed inset-0 z-popover"
      onClick={(event) => event.target === event.currentTarget && onClose()}
      onContextMenu={(event) => {
        event.preventDefault();
        // on touch screens this may still be the long press that opened the menu
        if ((event.nativeEvent as PointerEvent).pointerType !== "touch") onClose();
      }}
    >
      <div ref={menu} className="absolute max-w-75 min-w-50">
        <MenuPanel
          items={items}
          open={open}
          onOpen={(item) => setOpenLabel(item?.label ?? null)}
          onClose={onClose}
          withKeyboard={props.withKeyboard}
          itemClassName="min-h-10.5"
          className="popover-panel max-h-[calc(100dvh-16px)] [--popover-origin:top_left]"
        />
      </div>
    </div>,
    document.body,
  );
}
