/*
 * Counts back from the newest post and stops at the first one that isn't newer.
 */
import { authorOf, type RowList } from "@/stores/conversation";
import { ownProfile } from "@/stores/profile";

/** How many posts others have written since then. */
export function countMissedPosts({ order, byKey }: RowList, since: string): number {
  const ownId = ownProfile.get()?.id;
  let missed = 0;
  for (let at = order.length - 1; at >= 0; at--) {
    const post = byKey.get(order[at]!);
    if (!post || post.delivery) continue;
    // Ends the walk early, which needs order to run from oldest to newest.
    if (post.created_at <= since) break;
    if (authorOf(post) !== ownId) missed += 1;
  }
  return missed;
}
