import { translate } from "@/platform/i18n";
import { newUuid } from "@/platform/ids";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Post } from "@/server/api/records";
import { authorOf } from "@/stores/conversation";
import { createOutgoing } from "@/stores/outgoing";
import { ownProfile } from "@/stores/profile";
import { handleWallBanError } from "./publishing/wall-ban";

interface Repost {
  channelId: string;
  postId: string;
  content: string | null;
  isWallSafe: boolean;
}

const tellDone = (): string => toast.success(translate("Опубликовано на Стене"));

const reposts = createOutgoing<Repost>("repost", {
  async post({ id, body: { postId, isWallSafe } }) {
    await api.repostToWall(postId, isWallSafe, id);
    tellDone();
  },
  async hasArrived({ triedAt, body: { channelId, content } }) {
    const { posts } = await api.getWallPosts({ limit: 50 });
    const isThis = (post: Post) =>
      post.forwarded_chat?.id === channelId &&
      authorOf(post) === ownProfile.get()?.id &&
      (post.content ?? null) === content &&
      post.created_at >= (triedAt ?? "");
    const hasArrived = posts.some(isThis);
    if (hasArrived) tellDone();
    return hasArrived;
  },
  refused({ id }, error) {
    if (!handleWallBanError(error)) toastFailure(error, "Не получилось");
    reposts.remove([id]);
  },
  restored() {}, // reposts go out by themselves, and no screen shows them
});

/** Brings a channel's post to the Wall, now or as soon as there is a connection. */
export function repostToWall(channelId: string, { id, content }: Post, isWallSafe: boolean): void {
  const body = { channelId, postId: id, content: content ?? null, isWallSafe };
  reposts.send([{ id: newUuid(), line: "wall", body }]);
}
