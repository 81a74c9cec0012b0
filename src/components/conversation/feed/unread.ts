import type { Row } from "@/stores/conversation";

/**
 * The first of so many unread messages, among those of others from the oldest held one on. What the server calls unread
 * goes before the number: it may count lines that nobody sees. But not where a page begins, whose keys are `edges`:
 * opening the chat marks it as read, and all of a page that comes after that is called read.
 */
export function findFirstUnread(
  fromOthers: readonly Row[],
  count: number,
  edges: ReadonlySet<string>,
): Row | undefined {
  const { length } = fromOthers;
  const end = fromOthers.findLastIndex(({ is_read }) => is_read !== false) + 1;
  const hasUnreadEnd = end > 0 && end < length;
  if (length >= count) {
    const isTold = hasUnreadEnd && !edges.has(fromOthers[end]!._key);
    return fromOthers[isTold ? Math.max(length - count, end) : length - count];
  }
  return hasUnreadEnd ? fromOthers[end] : undefined;
}
