export const endOf = ({ scrollHeight, clientHeight }: Element): number => scrollHeight - clientHeight;

export const distanceToEnd = (feed: Element): number => endOf(feed) - feed.scrollTop;

/** So near to an end of what is drawn, more is wanted there. */
export const nearnessOf = ({ clientHeight }: Element): number => Math.max(600, 1.5 * clientHeight);

/** From the top of all that scrolls, and with whatever pushes the feed itself down. */
const offsetIn = (feed: HTMLElement, element: Element): number =>
  element.getBoundingClientRect().top - feed.getBoundingClientRect().top + feed.scrollTop + feed.offsetTop;

/** The last of these elements, which stand below each other, that begins above a line; else the first. */
export function elementAt(elements: HTMLCollection, y: number): number {
  let [low, high] = [0, elements.length - 1];
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (elements[middle]!.getBoundingClientRect().top <= y) low = middle;
    else high = middle - 1;
  }
  return low;
}

/** Where people look when they read, from the top. */
const EYE_LEVEL = 0.35;
/** Its neighbours stand in for a row that goes. */
const NEIGHBOURS = [0, 1, -1, 2, -2];

/** Remembers where the row under the reader's eyes stands in the feed, to follow it whatever changes above it. */
export class EyeLevel {
  #rows: Array<{ element: Element; offset: number }> = [];

  /** Screens have whole pixels: `rest` is the part of one that couldn't be made up for, or many would add up. */
  look(feed: HTMLElement, rows: Element, rest: number): void {
    const owed = Math.abs(rest) < 1 ? rest : 0;
    const { top, height } = feed.getBoundingClientRect();
    const at = elementAt(rows.children, top + height * EYE_LEVEL);
    this.#rows = NEIGHBOURS.flatMap((distance) => {
      const element = rows.children[at + distance];
      return element ? [{ element, offset: offsetIn(feed, element) - owed }] : [];
    });
  }

  /** How much farther down the row stands by now; scrolling doesn't count. */
  shift(feed: HTMLElement): number {
    const held = this.#rows.find(({ element }) => element.isConnected);
    return held ? offsetIn(feed, held.element) - held.offset : 0;
  }
}
