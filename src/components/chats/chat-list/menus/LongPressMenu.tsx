import type { ReactNode } from "react";
import {
  classes,
  LiftedCopy,
  LiftedLayer,
  type LongPressMenuItem,
  readScreenRoom,
  rising,
  travelMs,
} from "@/components/kit";
import { longestLevel, placeLifted } from "./place";

/** The average height of the menu's entries, measured, since long labels take two lines. */
function readItemHeight(menu: HTMLElement): number {
  const rows = [...menu.querySelectorAll<HTMLElement>('[role="menuitem"]')];
  return rows.reduce((sum, { offsetHeight }) => sum + offsetHeight, 0) / rows.length;
}

interface LongPressMenuProps {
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
  const measure = (menu: HTMLElement | null) =>
    placeLifted(anchor.getBoundingClientRect(), readScreenRoom(), {
      menuRows: longestLevel(items),
      itemHeight: menu ? readItemHeight(menu) : undefined,
      hasPeek: Boolean(peek),
    });
  return (
    <LiftedLayer items={items} onClose={onClose} measure={measure} curve="0.3, 1.35, 0.5, 1">
      {(place, isLifted) => {
        const hasPeek = place.peekHeight > 0;
        return (
          // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the row itself opens by key
          <div
            className={classes(
              "lift-2 absolute overflow-hidden rounded-card bg-background",
              hasPeek && onOpen ? "cursor-pointer" : "pointer-events-none",
            )}
            style={{
              ...rising(place, isLifted, "0.2, 0.9, 0.3, 1"),
              height: place.height + place.peekHeight,
            }}
            onClick={(event) => {
              event.stopPropagation();
              onOpen?.();
            }}
          >
            <LiftedCopy original={anchor} style={{ height: place.height }} />
            {hasPeek && (
              <div
                className={classes("border-t border-divider", !isLifted && "opacity-0")}
                style={{ height: place.peekHeight, transition: `opacity ${travelMs(200)} ease-out` }}
              >
                {peek}
              </div>
            )}
          </div>
        );
      }}
    </LiftedLayer>
  );
}
