import { keepIdentity } from "@/platform/identity";
import { keepRecent } from "@/platform/recent";
import { createStore, type Readable } from "@/platform/store";
import { api } from "@/server/api";
import type { ChannelRecord, WallState } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { wallState } from "@/stores/chats";
import { conversationOf } from "@/stores/conversation";
import { FeedLoader } from "./loader";
import type { Feed } from "./types";

interface HeldFeed extends Feed {
  /** Called when somebody opens the feed: reads the channel's record and the newest page anew. */
  open(): void;
  readRecord(): void;
  /** Lets the feed's posts leave the memory. */
  letGo(): void;
  /** Shows what lies on the disk, where nothing is known yet. */
  readCached(): Promise<void>;
}

/** The Wall has no record of its own: everybody reads it, and everybody's name stands above their posts. */
const wallRecord = ({ id, name }: WallState): ChannelRecord => ({
  id,
  name: name || "Стена",
  sign_posts: true,
  my_role: "subscriber",
});

function followWall(): Readable<ChannelRecord | null> {
  let held: ChannelRecord | null = null;
  return {
    get() {
      const wall = wallState.get();
      held = wall && keepIdentity(held, wallRecord(wall));
      return held;
    },
    subscribe: wallState.subscribe,
  };
}

function createFeed(chatId: string, isWall: boolean): HeldFeed {
  const posts = conversationOf(chatId);
  const letGo = posts.hold();
  const record = createStore<ChannelRecord | null>(null);
  const loader = new FeedLoader(posts, isWall, record);
  let asked = 0;
  let changes = 0;
  const readRecord = () => {
    if (isWall) return;
    asked += 1;
    const turn = asked;
    const known = changes;
    api.getChannel(chatId).then(
      (channel) => {
        if (!channel?.id || turn !== asked) return;
        if (known !== changes) {
          // the answer may be older than what this user has changed meanwhile
          forgetSharedReads();
          readRecord();
          return;
        }
        record.set((held) => keepIdentity(held, channel));
        loader.storeRecord();
      },
      () => {}, // `loadFeed` asks again as long as the record is missing
    );
  };
  return {
    chatId,
    isWall,
    posts,
    channel: isWall ? followWall() : record,
    state: loader.state,
    patchChannel(fields) {
      changes += 1;
      record.set((held) => held && keepIdentity(held, { ...held, ...fields }));
    },
    open() {
      loader.open();
      readRecord();
    },
    readRecord,
    letGo,
    readCached: loader.readCached,
    loadFeed() {
      const channel = record.get();
      // no event tells that an outside channel is connected: its record is read until it says so
      if (!channel || channel.tg_state === "pending") readRecord();
      return loader.loadFeed();
    },
    reread: loader.reread,
    loadOlderPosts: loader.loadOlderPosts,
    reach: loader.reach,
  };
}

/** Feeds without a screen that stay in memory: going back to one costs nothing, but weeks of reading open hundreds. */
const MOST_KEPT = 20;
const feedMemory = new Map<string, HeldFeed>();

export function feedOf(chatId: string, isWall = false): HeldFeed {
  const feed = feedMemory.get(chatId) ?? createFeed(chatId, isWall);
  keepRecent(feedMemory, chatId, feed, MOST_KEPT, ({ letGo }) => letGo());
  return feed;
}

/** Brings the posts that this reader may see from now on, also those between the held ones. */
export function rereadWall(): void {
  const wall = wallState.get();
  if (wall) void feedOf(wall.id, true).reread();
}
