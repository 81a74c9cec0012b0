import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import {
  classes,
  LiftedLayer,
  type LongPressMenuItem,
  MenuPanel,
  readScreenRoom,
  travelMs,
} from "@/components/kit";
import { longestLevel, placeLifted } from "./place";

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
  return placeLifted(anchor.getBoundingClientRect(), readScreenRoom(), {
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
  const copyHolder = useRef<HTMLDivElement>(null);
  const open = items.find(({ label, sub }) => sub && label === openLabel) ?? null;
  const hasPeek = place.peekHeight > 0;

  useLayoutEffect(() => {
    copyHolder.current?.replaceChildren(copyRow(anchor, place.width));
    anchor.style.opacity = "0";
    return () => void anchor.style.removeProperty("opacity");
  }, [anchor, place]);

  return (
    <LiftedLayer onClose={onClose}>
      {(isLifted) => (
        <>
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
              ...moving(`translate ${travelMs(220)} cubic-bezier(0.2, 0.9, 0.3, 1)`),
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
                style={{ height: place.peekHeight, ...moving(`opacity ${travelMs(200)} ease-out`) }}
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
              ...moving(
                `scale ${travelMs(220)} cubic-bezier(0.3, 1.35, 0.5, 1), opacity ${travelMs(160)} ease-out`,
              ),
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
        </>
      )}
    </LiftedLayer>
  );
}
