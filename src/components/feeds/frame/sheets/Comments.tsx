/*
 * Sets up the comments of one post for either a channel or the Wall. Rights come from the reader's
 * role in the channel, or from the Wall's state, and a new comment count is written back into the
 * feed's row.
 */
import { useEffect } from "react";
import type { PostRow } from "@/components/feeds/card";
import { PostComments } from "@/components/feeds/comments";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { wallState } from "@/stores/chats";
import { type Row, useOwnId } from "@/stores/conversation";
import { giveUpComment } from "@/stores/feeds";
import type { FeedState } from "../state";

export function Comments({
  state: { feed, open },
  post: { id, _key },
  onClose,
}: {
  state: FeedState;
  post: Row;
  onClose: () => void;
}) {
  const t = useT();
  const wall = useStore(wallState);
  const role = useStore(feed.channel, (channel) => channel?.my_role);
  const { isWall, posts } = feed;
  // The effect only cleans up: on closing, or when another post takes this one's place, the
  // comment is given up if the feed no longer holds the post.
  useEffect(
    () => () => {
      if (posts.keyOf(id) === null) giveUpComment(id);
    },
    [posts, id],
  );
  return (
    <PostComments
      postId={id}
      ownId={useOwnId()}
      mayComment={isWall ? !wall?.ban : Boolean(role)}
      refusal={isWall ? t("Вам запретили писать на Стену") : undefined}
      mayModerate={isWall ? wall?.is_admin === true : role === "owner" || role === "admin"}
      onCount={(comments_count) => feed.posts.change(_key, (post): PostRow => ({ ...post, comments_count }))}
      openProfile={isWall ? (userId) => open({ kind: "profile", userId }) : undefined}
      onClose={onClose}
    />
  );
}
