import { settleSoon } from "./clear";

const COMPOSER_ROOM = "--compose-h";

/** Tells a window how much of its scroll area the composer, or whatever stands in its place, covers; null for nothing. */
export function coverWindow(window: HTMLElement, px: number | null): void {
  window.style.setProperty(COMPOSER_ROOM, px === null ? "" : `${px}px`);
  settleSoon();
}

const toPixels = (length: string): number => Number.parseFloat(length) || 0;

/** How many pixels of a scroll area are covered: by headers and bars above, by composers and the navigation below. */
export function coveredOf(area: Element): { above: number; below: number } {
  const style = getComputedStyle(area);
  const roomOf = (name: string) => toPixels(style.getPropertyValue(name));
  // "under-header" sums up what stands above, and screens add bars of their own
  const above = toPixels(style.scrollPaddingTop);
  // the composer stands on the navigation, and counts it in
  return { above, below: Math.max(roomOf(COMPOSER_ROOM), roomOf("--mint-nav-space")) };
}
