import type { Readable } from "@/platform/store";
import type { ChannelRecord } from "@/server/api/records";
import type { Attachment, Conversation, Recording } from "@/stores/conversation";

export interface FeedState {
  /** Whether the newest posts could be had at all; "missing" when there is no such channel. */
  first: "waiting" | "done" | "failed" | "missing";
  loadingOlder: boolean;
}

/** A channel's posts, or the Wall's. Outlives every screen that shows them. */
export interface Feed {
  readonly chatId: string;
  readonly isWall: boolean;
  /**
   * Its posts, those under way and those being deleted, with the rules of every message: each row of its list is a
   * `Post`. What the server hasn't got yet has `delivery`.
   */
  readonly posts: Conversation;
  /** The Wall's is made of its state. null until it is there. */
  readonly channel: Readable<ChannelRecord | null>;
  readonly state: Readable<FeedState>;
  /** Lays changes over the held record: what the server has agreed to. */
  patchChannel(fields: Partial<ChannelRecord>): void;
  /** Asks for what is new: one at a time, and one more for all who ask meanwhile. */
  loadFeed(): Promise<boolean>;
  /** The same for all that is held: there may be more for this reader among it by now. */
  reread(): Promise<boolean>;
  loadOlderPosts(): Promise<boolean>;
  /** Pages back until a linked post is held; its key, or null when there is none. */
  reach(postId: string): Promise<string | null>;
}

/** What the composer hands over. */
export interface PostDraft {
  text: string;
  files: readonly Attachment[];
  sound?: { id: string; name: string; url: string } | null;
  /** The post's question is its text. */
  poll?: { options: readonly string[]; anonymous: boolean } | null;
  /** Of posts on the Wall: fit for everybody. */
  wallSafe?: boolean;
}

/**
 * Posts stand in their feed until the server has them or their author takes them back, also through a reload. What the
 * server refuses comes back into what is being written for the feed; a film stays, to be sent again.
 */
export interface Publisher {
  /** One post after another; several files are several posts. */
  publish(feed: Feed, draft: PostDraft): void;
  publishRecording(feed: Feed, recording: Recording): void;
  /** Other words for a post on its way; false when it has arrived. */
  rewrite(feed: Feed, key: string, text: string): boolean;
  /** What failed or was stopped goes out again. */
  retry(feed: Feed, keys: readonly string[]): void;
  stop(feed: Feed, keys: readonly string[]): void;
  remove(feed: Feed, keys: readonly string[]): void;
  /** Called when something came back; until undone. */
  watchReturns(feed: Feed, tell: () => void): () => void;
}
