import { type CSSProperties, type Ref, useLayoutEffect, useRef, useState } from "react";
import { classes } from "./classes";
import { type LongPressMenuItem, MenuPanel } from "./MenuPanel";
import { copyStill } from "./still-copy";

/** A time for transitions that follows the switches for less motion. */
export const travelMs = (duration: number): string => `calc(${duration}ms * var(--travel, 1))`;

/** The transition by which the menu beside a lifted element grows; `curve` are the numbers of a cubic-bezier. */
export const growing = (curve: string): CSSProperties => ({
  transition: `scale ${travelMs(220)} cubic-bezier(${curve}), opacity ${travelMs(160)} ease-out`,
});

/** How what was lifted goes from its place in the page to the one beside the menu. */
export const rising = (
  { from, top, left, width, height }: Record<"from" | "top" | "left" | "width" | "height", number>,
  isLifted: boolean,
  curve: string,
): CSSProperties => ({
  top,
  left,
  width,
  height,
  translate: isLifted ? "0 0" : `0 ${from - top}px`,
  transition: `translate ${travelMs(220)} cubic-bezier(${curve})`,
});

interface LiftedCopyProps {
  original: HTMLElement;
  className?: string;
  style?: CSSProperties;
}

/** A picture of what was lifted; the original is hidden for as long as it stands. */
export function LiftedCopy({ original, className, style }: LiftedCopyProps) {
  const holder = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const copy = copyStill(original);
    // the exact width: rounded down, it would wrap the last word
    const { width } = getComputedStyle(original);
    Object.assign(copy.style, { translate: "none", margin: "0", width, maxWidth: "none", opacity: "" });
    holder.current?.replaceChildren(copy);
    original.style.opacity = "0";
    return () => void original.style.removeProperty("opacity");
  }, [original]);
  return <div ref={holder} className={className} style={style} />;
}

export interface LiftedMenuProps {
  ref?: Ref<HTMLDivElement>;
  items: readonly LongPressMenuItem[];
  onClose: () => void;
  isLifted: boolean;
  /** In pixels of the window; a higher menu scrolls. */
  place: { menuTop: number; menuLeft: number; menuW: number; menuMaxHeight: number };
  /** The upper corner that it grows from. */
  side?: "left" | "right";
  curve: string;
}

/** The menu under what was lifted. */
export function LiftedMenu({ ref, items, onClose, isLifted, place, side = "left", curve }: LiftedMenuProps) {
  const [openLabel, setOpenLabel] = useState<string | null>(null);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: keeps taps from the backdrop
    <div
      ref={ref}
      className={classes("absolute", !isLifted && "scale-70 opacity-0")}
      style={{
        top: place.menuTop,
        left: place.menuLeft,
        width: place.menuW,
        transformOrigin: `top ${side}`,
        ...growing(curve),
      }}
      onClick={(event) => event.stopPropagation()}
    >
      <MenuPanel
        items={items}
        open={items.find(({ label, sub }) => sub && label === openLabel) ?? null}
        onOpen={(item) => setOpenLabel(item?.label ?? null)}
        onClose={onClose}
        withDivider
        itemClassName="min-h-11"
        className="touch-pan-y"
        style={{ maxHeight: place.menuMaxHeight }}
      />
    </div>
  );
}
