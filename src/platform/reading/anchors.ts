/** How a feed's items are found in its scroll container. */
interface FeedItemDescriptor {
  selector: string;
  idOf: (item: Element) => string;
}

const MESSAGE_ID = "msg-";

export const MESSAGE_ITEMS: FeedItemDescriptor = {
  selector: `[id^="${MESSAGE_ID}"]`,
  idOf: ({ id }) => id.slice(MESSAGE_ID.length),
};

export const POST_ITEMS: FeedItemDescriptor = {
  selector: "[data-post-id]",
  idOf: (item) => item.getAttribute("data-post-id") ?? "",
};

/** Where somebody stopped reading: at the feed's end, or at an item. */
export type FeedAnchor =
  | { bottom: true }
  | {
      bottom: false;
      /** The item being read: the first that reaches below the container's top. */
      id: string;
      /** Its top edge as seen from there, in pixels; negative when it is partly scrolled away. */
      offset: number;
      /** The last item on screen, at least in part. */
      seen: string;
    };

/** Nearer to the end than this counts as being there. */
const END_PX = 40;

/** The items with a height that end below a line; a collapsed one isn't there to be read. */
function* itemsBelow(line: number, container: Element, { selector, idOf }: FeedItemDescriptor) {
  let parent: Element | null = null;
  let isAbove = false;
  for (const item of container.querySelectorAll(selector)) {
    if (item.parentElement !== parent) {
      parent = item.parentElement;
      isAbove = parent !== null && parent.getBoundingClientRect().bottom <= line;
    }
    // measuring a row in a resting block would make the browser lay out the whole block
    if (isAbove) continue;
    const { top, bottom, height } = item.getBoundingClientRect();
    if (height > 0) yield { id: idOf(item), top, bottom };
  }
}

/** `topInset` is what a header covers inside the container. */
export function captureFeedAnchor(container: Element, items: FeedItemDescriptor, topInset = 0): FeedAnchor {
  const { scrollHeight, scrollTop, clientHeight } = container;
  if (scrollHeight - scrollTop - clientHeight < END_PX) return { bottom: true };
  const frame = container.getBoundingClientRect();
  const topLine = frame.top + topInset;
  let read: { id: string; offset: number } | undefined;
  let seen = "";
  for (const { id, top, bottom } of itemsBelow(topLine, container, items)) {
    if (top >= frame.bottom) break;
    if (!id) continue;
    if (bottom > topLine) read ??= { id, offset: top - topLine };
    seen = id;
  }
  return read ? { bottom: false, ...read, seen } : { bottom: true };
}

/** Puts the anchor's item back where it stood; false when it isn't drawn, and nothing has moved. */
export function restoreFeedAnchor(
  container: Element,
  { selector, idOf }: FeedItemDescriptor,
  anchor: FeedAnchor,
  topInset = 0,
): boolean {
  if (anchor.bottom || !anchor.id) return false;
  const item = Array.from(container.querySelectorAll(selector)).find((each) => idOf(each) === anchor.id);
  if (!item) return false;
  const topLine = container.getBoundingClientRect().top + topInset;
  const moved = item.getBoundingClientRect().top - topLine - (anchor.offset ?? 0);
  // a style may ask for smooth scrolling; opening a feed must not travel through it
  container.scrollTo({ top: container.scrollTop + moved, behavior: "instant" });
  return true;
}

export function lastVisibleItemId(container: Element, items: FeedItemDescriptor): string | null {
  const { top: line, bottom } = container.getBoundingClientRect();
  let last: string | null = null;
  for (const { id, top } of itemsBelow(line, container, items)) {
    if (top >= bottom) break;
    last = id || last;
  }
  return last;
}
