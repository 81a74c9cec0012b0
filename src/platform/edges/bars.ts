import type { CSSProperties } from "react";
import { Cleanup } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { settleSoon, standClear } from "./clear";

const NAV_ROOM = "--mint-nav-space";

const BARS = {
  /** The navigation at the page's lower edge. */
  nav: { name: NAV_ROOM, usual: 0, none: "" },
  /** Below the header, one under the other. */
  player: { name: "--player-h", usual: 56, none: "0px" },
  call: { name: "--call-h", usual: 56, none: "0px" },
};

type Bar = keyof typeof BARS;

/** Bars that float below the header, and so follow it. */
const floating = new Set<HTMLElement>();
export const hasFloatingBar = (): boolean => floating.size > 0;

/** Tells the page how much room a bar takes, for as long as it stands. */
export function publishBar(bar: Bar, element: HTMLElement): () => void {
  const { name, usual, none } = BARS[bar];
  const { style } = document.documentElement;
  const write = (room: string) => {
    // changing a property of the root makes the browser recompute the styles of the whole page
    if (style.getPropertyValue(name) === room) return;
    style.setProperty(name, room);
    if (bar === "nav") raise("velk:nav-space");
    settleSoon();
  };
  const publish = () => write(`${Math.ceil(element.getBoundingClientRect().height) || usual}px`);
  const cleanup = new Cleanup();
  if (bar !== "nav") {
    floating.add(element);
    cleanup.add(() => void floating.delete(element));
  }
  cleanup.add(() => write(none));
  publish();
  const observer = new ResizeObserver(publish);
  observer.observe(element);
  cleanup.add(() => observer.disconnect());
  cleanup.add(standClear(element, "bar"));
  return () => cleanup.run();
}

/** For layers that cover the navigation: their content needs to leave no room for it. */
export const WITHOUT_NAV = { [NAV_ROOM]: "0px" } as CSSProperties;

/**
 * The navigation may disappear while this layer is covered. The layer keeps the old room, or its content would move.
 */
export function keepNavRoom(layer: HTMLElement): () => void {
  const keep = () => {
    const room = document.documentElement.style.getPropertyValue(NAV_ROOM);
    if (room) layer.style.setProperty(NAV_ROOM, room);
  };
  keep();
  return on("velk:nav-space", keep);
}
