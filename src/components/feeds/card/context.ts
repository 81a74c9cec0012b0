import { createContext } from "react";
import type { ChannelRecord, Post, ReactionPick } from "@/server/api/records";
import type { Feed, Publisher } from "@/stores/feeds";

/** The objects stay the same while nothing changes: a card is drawn anew only when its own posts change. */
export interface PostCardProps {
  feed: Feed;
  /** One post, or an album's in order. */
  keys: readonly string[];
}

/** What can be done with a post; the same functions for as long as the screen stands. */
export interface PostActions {
  openMenu(key: string): void;
  openProfile(userId: string): void;
  openChannel(id: string, name: string): void;
  toggleTranslation(key: string): void;
  /** Puts a reaction, or takes it back. */
  react(key: string, reaction: ReactionPick): void;
  openReactions(key: string): void;
  openComments(key: string): void;
  share(key: string): void;
  /** Missing while there is nothing to write with: then nothing offers it. */
  edit?(key: string): void;
  remove(key: string): void;
  openImageViewer(key: string): void;
  /** A track, or a voice message. */
  playAudio(key: string, fromSeconds?: number): void;
  /** Missing while there are no playlists to add to: then nothing offers it. */
  addToPlaylist?(posts: readonly Post[]): void;
}

/** The translation of a post as its reader sees it. */
export interface PostTranslationView {
  text: string;
  isShown: boolean;
}

/** What every card of a screen knows. */
export interface PostSurroundings {
  actions: PostActions;
  /** Sends posts again that couldn't be published, or drops them. */
  publisher?: Pick<Publisher, "retry" | "stop" | "remove">;
  ownId: string;
  /** null until it is loaded: until then nothing is offered that needs a role. */
  channel: ChannelRecord | null;
  isWall: boolean;
  mayReact: boolean;
  /** Owner or administrator of the channel. */
  isManager: boolean;
  isWallAdmin: boolean;
  /** Hook: null when there is no translation to offer. */
  useTranslation(post: Post): PostTranslationView | null;
}

export const PostContext = createContext<PostSurroundings | null>(null);
