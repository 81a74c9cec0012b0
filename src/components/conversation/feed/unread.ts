import type { Row } from "@/stores/conversation";

/**
 * The first unread message. `count` is the server's number, which may include lines that aren't shown: where `is_read`
 * marks say otherwise, they win. Not at the beginning of a page (`edges`): opening the chat marks it as read, so pages
 * loaded later come as read throughout.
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
