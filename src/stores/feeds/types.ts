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
  /** The channel's record; for the Wall one made from its state. null until it is there. */
  readonly channel: Readable<ChannelRecord | null>;
  readonly state: Readable<FeedState>;
  /** Lays changes over the held record: what the server has agreed to. */
  patchChannel(fields: Partial<ChannelRecord>): void;
  /** Asks for what is new: one at a time, and one more for all who ask meanwhile. */
  loadFeed(): Promise<boolean>;
  /** Like `loadFeed`, but also looks between the held posts, since this reader may see more of them now. */
  reread(): Promise<boolean>;
  loadOlderPosts(): Promise<boolean>;
  /**
   * Pages back until a linked post is held; its key, or null when there is none. Fails while the server can't be asked.
   */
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
 * Posts stay in their feed until the server has them or their author removes them, also through a reload. A refused
 * post goes back into the text field; a recording stays, to be sent again.
 */
export interface Publisher {
  /** One post after another; several files are several posts. */
  publish(feed: Feed, draft: PostDraft): void;
  /** `isHeld`: waits for `retry`. */
  publishRecording(feed: Feed, recording: Recording, isHeld?: boolean): void;
  /** Changes the text of a post on its way; false when it has arrived. */
  rewrite(feed: Feed, key: string, text: string): boolean;
  /** What failed or was stopped goes out again. */
  retry(feed: Feed, keys: readonly string[]): void;
  stop(feed: Feed, keys: readonly string[]): void;
  remove(feed: Feed, keys: readonly string[]): void;
  /** Calls back when refused words have returned to the text field, until undone. */
  watchReturns(feed: Feed, tell: () => void): () => void;
}
