import { after } from "@/platform/cleanup";
import { api } from "@/server/api";
import type { Post } from "@/server/api/records";
import { findChat } from "@/stores/chats";
import type { Conversation } from "@/stores/conversation";

/** Views are told after this time: a browser has few connections to one host, and the pictures need them first. */
const COUNT_AFTER_MS = 1500;
const AT_ONCE = 3;

interface View {
  id: string;
  feed: Conversation;
  /** Only a channel that was in the chat list can be missed there: one can read without following. */
  wasListed: boolean;
}

const counted = new Map<string, Set<string>>();
const waiting: View[] = [];
let isCounting = false;

/** Whether the post is still there: it, or its whole channel, may have been deleted meanwhile. */
const isThere = ({ id, feed, wasListed }: View): boolean =>
  feed.keyOf(id) !== null && (!wasListed || findChat(feed.chatId) !== undefined);

async function count(): Promise<void> {
  while (waiting.length > 0) {
    const next = waiting.splice(0, AT_ONCE).filter(isThere);
    await Promise.all(next.map(({ id }) => api.markPostView(id)));
  }
  isCounting = false;
}

/** Each post once an opening of its feed. */
export function countPostViews(feed: Conversation, posts: readonly Post[]): void {
  const known = counted.get(feed.chatId) ?? new Set<string>();
  counted.set(feed.chatId, known);
  const wasListed = findChat(feed.chatId) !== undefined;
  for (const { id } of posts) {
    if (known.has(id)) continue;
    known.add(id);
    waiting.push({ id, feed, wasListed });
  }
  if (isCounting || waiting.length === 0) return;
  isCounting = true;
  after(COUNT_AFTER_MS, () => void count());
}

export const forgetViews = (feedId: string): void => void counted.delete(feedId);
