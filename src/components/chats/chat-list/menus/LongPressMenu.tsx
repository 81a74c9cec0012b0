import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { classes } from "@/components/kit";
import { type LongPressMenuItem, MenuPanel } from "./MenuPanel";
import { useOwnTaps } from "./own-taps";
import { longestLevel, placeLifted } from "./place";

/** The right click that some phones raise during the long press comes within this time. */
const OWN_RIGHT_CLICK_MS = 1000;

function readInset(name: string): number {
  // the property may hold an env(): only an element can tell what that is
  const probe = document.createElement("div");
  probe.style.cssText = `position:fixed;visibility:hidden;height:var(${name},0px)`;
  document.body.append(probe);
  const height = probe.offsetHeight;
  probe.remove();
  return height;
}

/** One row of the menu, which stands there by then; on an average, since long labels take two lines. */
function readItemHeight(menu: HTMLElement): number {
  const rows = [...menu.querySelectorAll<HTMLElement>('[role="menuitem"]')];
  return rows.reduce((sum, { offsetHeight }) => sum + offsetHeight, 0) / rows.length;
}

function measure(
  anchor: HTMLElement,
  items: readonly LongPressMenuItem[],
  hasPeek: boolean,
  menu?: HTMLElement | null,
) {
  const room = {
    width: window.innerWidth,
    height: window.innerHeight,
    insetTop: readInset("--sat"),
    insetBottom: readInset("--sab"),
  };
  return placeLifted(anchor.getBoundingClientRect(), room, {
    menuRows: longestLevel(items),
    itemHeight: menu ? readItemHeight(menu) : undefined,
    textScale: Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16,
    hasPeek,
  });
}

/** A picture of the row: it looks like it, but nobody can use or find it. */
function copyRow(row: HTMLElement, width: number): HTMLElement {
  const copy = row.cloneNode(true) as HTMLElement;
  for (const element of [copy, ...copy.querySelectorAll("[id]")]) element.removeAttribute("id");
  copy.inert = true;
  Object.assign(copy.style, { translate: "none", margin: "0", width: `${width}px`, opacity: "" });
  return copy;
}

const moving = (properties: string): CSSProperties => ({ transition: properties });
/** Follows the switches for less motion. */
const ms = (duration: number): string => `calc(${duration}ms * var(--travel, 1))`;

export interface LongPressMenuProps {
  /** The row to lift. */
  anchor: HTMLElement;
  items: readonly LongPressMenuItem[];
  onClose: () => void;
  /** Shown under the lifted row, where there is room. */
  peek?: ReactNode;
  /** A tap on the lifted row or the peek. */
  onOpen?: () => void;
}

/** Lifts a row above the blurred page, with a look into it and its menu. */
export function LongPressMenu({ anchor, items, onClose, peek, onOpen }: LongPressMenuProps) {
  const [place, setPlace] = useState(() => measure(anchor, items, Boolean(peek)));
  const menu = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, before anybody sees it
  useLayoutEffect(() => setPlace(measure(anchor, items, Boolean(peek), menu.current)), []);
  const [openLabel, setOpenLabel] = useState<string | null>(null);
  const [isLifted, setLifted] = useState(false);
  const copyHolder = useRef<HTMLDivElement>(null);
  const openedAt = useRef(0);
  const open = items.find(({ label, sub }) => sub && label === openLabel) ?? null;
  const hasPeek = place.peekHeight > 0;

  useLayoutEffect(() => {
    copyHolder.current?.replaceChildren(copyRow(anchor, place.width));
    anchor.style.opacity = "0";
    openedAt.current = Date.now();
    return () => void anchor.style.removeProperty("opacity");
  }, [anchor, place]);

  useEffect(() => {
    const frame = requestAnimationFrame(() => setLifted(true));
    return () => cancelAnimationFrame(frame);
  }, []);

  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape closes the menu
    <div
      className="fixed inset-0 z-popover touch-none"
      {...useOwnTaps()}
      onClick={onClose}
      onContextMenu={(event) => {
        event.preventDefault();
        if (Date.now() - openedAt.current > OWN_RIGHT_CLICK_MS) onClose();
      }}
    >
      <div
        className={classes("absolute inset-0 bg-black/35 backdrop-blur-[14px]", !isLifted && "opacity-0")}
        style={moving(`opacity ${ms(180)} ease-out`)}
      />
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the row itself opens by key */}
      <div
        className={classes(
          "lift-2 absolute overflow-hidden rounded-card bg-background",
          hasPeek && onOpen ? "cursor-pointer" : "pointer-events-none",
        )}
        style={{
          top: place.top,
          left: place.left,
          width: place.width,
          height: place.height + place.peekHeight,
          translate: isLifted ? "0 0" : `0 ${place.from - place.top}px`,
          ...moving(`translate ${ms(220)} cubic-bezier(0.2, 0.9, 0.3, 1)`),
        }}
        onClick={(event) => {
          event.stopPropagation();
          onOpen?.();
        }}
      >
        <div ref={copyHolder} style={{ height: place.height }} />
        {hasPeek && (
          <div
            className={classes("border-t border-divider", !isLifted && "opacity-0")}
            style={{ height: place.peekHeight, ...moving(`opacity ${ms(200)} ease-out`) }}
          >
            {peek}
          </div>
        )}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: keeps taps from the backdrop */}
      <div
        ref={menu}
        className={classes("absolute origin-top-left", !isLifted && "scale-70 opacity-0")}
        style={{
          top: place.menuTop,
          left: place.menuLeft,
          width: place.menuWidth,
          ...moving(`scale ${ms(220)} cubic-bezier(0.3, 1.35, 0.5, 1), opacity ${ms(160)} ease-out`),
        }}
        onClick={(event) => event.stopPropagation()}
      >
        <MenuPanel
          items={items}
          open={open}
          onOpen={(item) => setOpenLabel(item?.label ?? null)}
          onClose={onClose}
          withDivider
          itemClassName="min-h-11"
          className="touch-pan-y"
          style={{ maxHeight: place.menuMaxHeight }}
        />
      </div>
    </div>,
    document.body,
  );
}
