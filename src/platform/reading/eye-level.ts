import { neighbourOf, rowAt } from "./blocks";
import { distanceToEnd } from "./geometry";

/** Where people look when they read, from the top. */
const EYE_LEVEL = 0.35;
/** So many neighbours on either side stand in for a row that goes. */
const NEIGHBOURS = 2;

/** From the top of all that scrolls, and with whatever pushes the feed itself down. */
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

  /** `rest`: the view moves by whole pixels, and this part of one is still owed to the row; many would add up. */
  look(feed: HTMLElement, list: Element, rest = 0): void {
    const owed = Math.abs(rest) < 1 ? rest : 0;
    const { top, height } = feed.getBoundingClientRect();
    this.#rows = rowsAround(list, top + height * EYE_LEVEL).map((element) => ({
      element,
      offset: offsetIn(feed, element) - owed,
    }));
  }

  /**
   * Puts the view back after the feed has changed: to its end, or to the row under the reader's eyes. Gives how far that
   * was; a scroll area that has no more room moves less.
   */
  keep(feed: HTMLElement, list: Element, isAtEnd: boolean): number {
    const shift = isAtEnd ? distanceToEnd(feed) : this.#shift(feed);
    const before = feed.scrollTop;
    if (Math.abs(shift) >= 0.5) feed.scrollTop += shift;
    // at the end, too: people may scroll away from it next, and then a row is what counts
    this.look(feed, list, isAtEnd ? 0 : shift - (feed.scrollTop - before));
    return shift;
  }

  /** How much farther down the row stands by now; scrolling doesn't count. */
  #shift(feed: HTMLElement): number {
    const held = this.#rows.find(({ element }) => element.isConnected);
    return held ? offsetIn(feed, held.element) - held.offset : 0;
  }
}
