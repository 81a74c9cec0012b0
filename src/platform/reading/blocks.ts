import { elementAt } from "./geometry";

/** Marks an element around a few rows of a list, which rest together while they are far from the screen. */
const BLOCK = "data-block";

/** Blocks rest from this distance on. Media begin to load nearer to the screen than that. */
const MARGIN = "150% 0%";

/** The row of a list that lies under a line: the last one that begins above it, else the first. */
export function rowAt(list: Element, y: number): Element | undefined {
  const found = list.children[elementAt(list.children, y)];
  return found?.hasAttribute(BLOCK) ? rowAt(found, y) : found;
}

/** The row above or below, also in the next block. */
export function neighbourOf(row: Element, isBelow: boolean): Element | null {
  const next = (element: Element) => (isBelow ? element.nextElementSibling : element.previousElementSibling);
  const block = row.parentElement;
  const beside = next(row) ?? (block?.hasAttribute(BLOCK) ? next(block) : null);
  if (!beside?.hasAttribute(BLOCK)) return beside;
  return isBelow ? beside.firstElementChild : beside.lastElementChild;
}

/**
 * Lets blocks far above and below the screen rest, until undone: they keep their height, and the browser neither lays
 * them out nor paints them, moves anything in them or looks for the pointer there. Only far ones, since whatever reaches
 * over a resting block's edge is cut off, and only as they were measured: a guessed height would move what one reads.
 */
export function restFarBlocks(feed: HTMLElement, list: Element): () => void {
  if (typeof IntersectionObserver === "undefined") return () => {};
  const rest = ({ style }: HTMLElement, height: number) => {
    style.contentVisibility = height > 0 ? "auto" : "";
    style.containIntrinsicHeight = height > 0 ? `${height}px` : "";
  };
  const sight = new IntersectionObserver(
    (entries) => {
      for (const { target, isIntersecting, boundingClientRect } of entries) {
        rest(target as HTMLElement, isIntersecting ? 0 : boundingClientRect.height);
      }
    },
    { root: feed, rootMargin: MARGIN },
  );
  const watch = (block: Node) => {
    if (!(block instanceof HTMLElement)) return;
    changes.observe(block, { childList: true });
    sight.observe(block);
  };
  const changes = new MutationObserver((records) => {
    for (const { target, addedNodes, removedNodes } of records) {
      if (target === list) {
        for (const block of removedNodes) sight.unobserve(block as Element);
        for (const block of addedNodes) watch(block);
      } else if (target.isConnected) {
        // its height has changed, and an observer measures at once only what is newly observed
        rest(target as HTMLElement, 0);
        sight.unobserve(target as Element);
        sight.observe(target as Element);
      }
    }
  });
  changes.observe(list, { childList: true });
  for (const block of list.children) watch(block);
  return () => {
    sight.disconnect();
    changes.disconnect();
  };
}
