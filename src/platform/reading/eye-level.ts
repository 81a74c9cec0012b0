import { neighbourOf, rowAt } from "./blocks";
import { distanceToEnd } from "./geometry";

/** Where people look when they read, from the top. */
const EYE_LEVEL = 0.35;
/** If the row at eye level is removed, one of so many neighbours on either side is followed instead. */
const NEIGHBOURS = 2;

/** Distance from the top of the scrolled content, plus whatever pushes the feed itself down. */
const offsetIn = (feed: HTMLElement, element: Element): number =>
  element.getBoundingClientRect().top - feed.getBoundingClientRect().top + feed.scrollTop + feed.offsetTop;

/** The row under a line, then those beside it, the nearest first. */
function rowsAround(list: Element, y: number): Element[] {
  let below = rowAt(list, y) ?? null;
  let above = below;
  const rows = [below];
  for (let distance = 0; distance < NEIGHBOURS; distance++) {
    below = below && neighbourOf(below, true);
    above = above && neighbourOf(above, false);
    rows.push(below, above);
  }
  return rows.filter((row) => row !== null);
}

/** Remembers where the row under the reader's eyes stands in the feed, to follow it whatever changes above it. */
export class EyeLevel {
  #rows: Array<{ element: Element; offset: number }> = [];

  /**
   * `rest`: scrolling moves by whole pixels. The missing part of one is carried over, since many of them would add up.
   */
  look(feed: HTMLElement, list: Element, rest = 0): void {
    const owed = Math.abs(rest) < 1 ? rest : 0;
    const { top, height } = feed.getBoundingClientRect();
    this.#rows = rowsAround(list, top + height * EYE_LEVEL).map((element) => ({
      element,
      offset: offsetIn(feed, element) - owed,
    }));
  }

  /**
   * Scrolls after a change of the feed: to its end, or so that the row at eye level stays in place. Returns how far it
   * should have scrolled; a feed without room moves less.
   */
  keep(feed: HTMLElement, list: Element, isAtEnd: boolean): number {
    const shift = isAtEnd ? distanceToEnd(feed) : this.#shift(feed);
    const before = feed.scrollTop;
    if (Math.abs(shift) >= 0.5) feed.scrollTop += shift;
    // also at the end: the reader may scroll up next, and from then on the row counts
    this.look(feed, list, isAtEnd ? 0 : shift - (feed.scrollTop - before));
    return shift;
  }

  /** How much farther down the row stands by now; scrolling doesn't count. */
  #shift(feed: HTMLElement): number {
    const held = this.#rows.find(({ element }) => element.isConnected);
    return held ? offsetIn(feed, held.element) - held.offset : 0;
  }
}
