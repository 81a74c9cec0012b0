import { useState } from "react";
import { createPortal } from "react-dom";
import { type LongPressMenuItem, MenuPanel } from "./MenuPanel";
import { useOwnTaps } from "./own-taps";
import { EDGE_PX, placeAtPointer } from "./place";

const ROW_PX = 42;
const WIDTH_PX = 216;
const PADDING_PX = 16;

/** Long words make the menu wider than the room it was given. */
function keepInside(menu: HTMLElement | null): void {
  if (!menu) return;
  const beyond = menu.offsetLeft + menu.offsetWidth + EDGE_PX - window.innerWidth;
  if (beyond > 0) menu.style.left = `${Math.max(EDGE_PX, menu.offsetLeft - beyond)}px`;
}

/** A plain menu at the pointer, over a layer that covers the window and takes every tap beside the menu. */
export function PointerMenu(props: {
  x: number;
  y: number;
  items: readonly LongPressMenuItem[];
  onClose: () => void;
  withKeyboard?: boolean;
  /** The room that it gets at the least. */
  needed?: { width: number; height: number };
}) {
  const { items, onClose } = props;
  const [openLabel, setOpenLabel] = useState<string | null>(null);
  const open = items.find(({ label, sub }) => sub && label === openLabel) ?? null;
  const rows = open?.sub ? open.sub.length + 1 : items.length;
  const needed = props.needed ?? { width: WIDTH_PX, height: rows * ROW_PX + PADDING_PX };
  const place = placeAtPointer(props, { width: window.innerWidth, height: window.innerHeight }, needed);
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape closes the menu
    <div
      {...useOwnTaps()}
      className="fixed inset-0 z-popover"
      onClick={(event) => event.target === event.currentTarget && onClose()}
      onContextMenu={(event) => {
        event.preventDefault();
        onClose();
      }}
    >
      <div ref={keepInside} className="absolute max-w-75 min-w-[200px]" style={place}>
        <MenuPanel
          items={items}
          open={open}
          onOpen={(item) => setOpenLabel(item?.label ?? null)}
          onClose={onClose}
          withKeyboard={props.withKeyboard}
          itemClassName="min-h-[42px]"
          className="popover-panel [--popover-origin:top_left]"
        />
      </div>
    </div>,
    document.body,
  );
}
