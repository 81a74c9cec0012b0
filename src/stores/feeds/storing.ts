import { after } from "@/platform/cleanup";
import { writePosts } from "@/server/cache";
import type { Conversation, RowList } from "@/stores/conversation";

/** The open feed asks every few seconds: the disk needn't hear of each. */
const STORE_AFTER_MS = 1000;

const stored = new WeakMap<Conversation, RowList>();
const waiting = new WeakMap<Conversation, () => void>();

/** Keeps the newest posts for the next start, when something changed. */
export function storePostsSoon(posts: Conversation, cursor: string): void {
  const list = posts.list.get();
  if (!list || stored.get(posts) === list) return;
  waiting.get(posts)?.();
  // list and cursor belong together: a newer cursor would skip what the list lacks
  const store = () => {
    stored.set(posts, list);
    const rows = list.order.flatMap((key) => list.byKey[key] ?? []);
    void writePosts(posts.chatId, rows, cursor, list.hasOlder);
  };
  waiting.set(posts, after(STORE_AFTER_MS, store));
}
