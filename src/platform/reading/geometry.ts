export const endOf = ({ scrollHeight, clientHeight }: Element): number => scrollHeight - clientHeight;

export const distanceToEnd = (feed: Element): number => endOf(feed) - feed.scrollTop;

/** Closer than this to an end of the drawn rows, further ones are drawn. */
export const nearnessOf = ({ clientHeight }: Element): number => Math.max(600, 1.5 * clientHeight);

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
