import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { classes } from "./classes";
import { LiftedMenu, type LiftedMenuProps, travelMs } from "./LiftedParts";
import { useOwnTaps } from "./own-taps";

/** The right click that some phones raise during the long press comes within this time. */
const OWN_RIGHT_CLICK_MS = 1000;

/** The window in pixels, and what of it the phone's own bars take. */
export interface ScreenRoom {
  width: number;
  height: number;
  insetTop: number;
  insetBottom: number;
  /** The size of the text, 1 being the usual one. */
  textScale: number;
}

function readCssNumber(name: string): number {
  // the property may hold an env(): only an element can tell what that is
  const probe = document.createElement("div");
  probe.style.cssText = `position:fixed;visibility:hidden;height:var(${name},0px)`;
  document.body.append(probe);
  const height = probe.offsetHeight;
  probe.remove();
  return height;
}

export const readScreenRoom = (): ScreenRoom => ({
  width: window.innerWidth,
  height: window.innerHeight,
  insetTop: readCssNumber("--sat"),
  insetBottom: readCssNumber("--sab"),
  textScale: Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16,
});

interface LiftedLayerProps<Place> extends Pick<LiftedMenuProps, "items" | "onClose" | "side" | "curve"> {
  /** Says where everything goes. Called again when the menu is drawn: larger text makes it higher. */
  measure: (menu: HTMLElement | null) => Place;
  /** Draws what was lifted: first at its place in the page, from the next frame on beside the menu. */
  children: (place: Place, isLifted: boolean) => ReactNode;
}

/** Blurs the page behind what a long press has lifted out of it, with its menu below; a tap beside that closes. */
export function LiftedLayer<Place extends LiftedMenuProps["place"]>(props: LiftedLayerProps<Place>) {
  const { onClose, measure, children, ...menuProps } = props;
  const [place, setPlace] = useState(() => measure(null));
  const menu = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, before anybody sees it
  useLayoutEffect(() => setPlace(measure(menu.current)), []);
  const [isLifted, setLifted] = useState(false);
  const openedAt = useRef(0);
  useEffect(() => {
    openedAt.current = Date.now();
    const frame = requestAnimationFrame(() => setLifted(true));
    return () => cancelAnimationFrame(frame);
  }, []);
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape closes the menu
    <div
      className="fixed inset-0 z-popover touch-none select-none"
      {...useOwnTaps()}
      onClick={onClose}
      onContextMenu={(event) => {
        event.preventDefault();
        if (Date.now() - openedAt.current > OWN_RIGHT_CLICK_MS) onClose();
      }}
    >
      <div
        className={classes("absolute inset-0 bg-black/35 backdrop-blur-[14px]", !isLifted && "opacity-0")}
        style={{ transition: `opacity ${travelMs(180)} ease-out` }}
      />
      {children(place, isLifted)}
      <LiftedMenu {...menuProps} ref={menu} onClose={onClose} isLifted={isLifted} place={place} />
    </div>,
    document.body,
  );
}
