import type { ReactionPick } from "@/server/api/records";
import { deleteWithUndo } from "@/stores/conversation";
import { sendReaction } from "@/stores/reactions";
import type { FeedState } from "./state";

/** The post with all of its album that the feed holds. */
export const albumOf = ({ shown }: FeedState, key: string): readonly string[] =>
  shown.get().groups[shown.placeOf(key)]?.keys ?? [key];

export const deletePostWithUndo = (state: FeedState, key: string): void =>
  deleteWithUndo(state.feed.chatId, albumOf(state, key), "all");

export function togglePostReaction({ feed }: FeedState, key: string, reaction: ReactionPick): void {
  const id = feed.posts.list.get()?.byKey[key]?.id;
  if (!id) return;
  void sendReaction(id, reaction, (change) =>
    feed.posts.change(key, (post) => ({ ...post, reactions: change(post.reactions) })),
  );
}
