import { after } from "@/platform/cleanup";
import type { Readable } from "@/platform/store";
import type { ChannelRecord } from "@/server/api/records";
import { writePosts } from "@/server/cache";
import type { Conversation, RowList } from "@/stores/conversation";

/** The open feed asks every few seconds: the disk needn't hear of each. */
const STORE_AFTER_MS = 1000;

/** Keeps a feed's newest posts, and what is known of the channel, for the next start. */
export class FeedStorage {
  #stored: { list: RowList; channel: ChannelRecord | null } | null = null;
  #stopWaiting = () => {};

  constructor(
    private readonly posts: Conversation,
    private readonly channel: Readable<ChannelRecord | null>,
  ) {}

  /** When something has changed. */
  storeSoon(cursor: string): void {
    const list = this.posts.list.get();
    const channel = this.channel.get();
    if (!list || (this.#stored?.list === list && this.#stored.channel === channel)) return;
    this.#stopWaiting();
    // list and cursor belong together: a newer cursor would skip what the list lacks
    this.#stopWaiting = after(STORE_AFTER_MS, () => this.#write(list, channel, cursor));
  }

  /** At once: a reload right after scrolling back then still finds the older posts. */
  storeNow(cursor: string): void {
    const list = this.posts.list.get();
    this.#stopWaiting();
    if (list) this.#write(list, this.channel.get(), cursor);
  }

  #write(list: RowList, channel: ChannelRecord | null, cursor: string): void {
    this.#stored = { list, channel };
    const rows = list.order.flatMap((key) => list.byKey.get(key) ?? []);
    void writePosts(this.posts.chatId, rows, cursor, list.hasOlder, channel);
  }
}
