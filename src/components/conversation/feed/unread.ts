import type { Row } from "@/stores/conversation";

/**
 * The first of so many unread messages, among those of others from the oldest held one on. What the server calls unread
 * goes before the number: it may count lines that nobody sees.
 */
export function findFirstUnread(fromOthers: readonly Row[], count: number): Row | undefined {
  const { length } = fromOthers;
  const end = fromOthers.findLastIndex(({ is_read }) => is_read !== false) + 1;
  const hasUnreadEnd = end > 0 && end < length;
  if (length >= count) return fromOthers[hasUnreadEnd ? Math.max(length - count, end) : length - count];
  return hasUnreadEnd ? fromOthers[end] : undefined;
}
