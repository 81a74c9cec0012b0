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

/** What reposts have brought to the Wall, by `groupOf`: each belongs to one of them only. */
const arrived = new Set<string>();

/** An album comes as several posts, of which only the first has the repost's `client_id`. */
const groupOf = ({ id, album_id }: Pick<Post, "id" | "album_id">): string => album_id ?? id;

const reposts = createOutgoing<Repost>("repost", {
  async post({ id, body: { postId, isWallSafe } }) {
    const { id: copyId, album_id } = await api.repostToWall(postId, isWallSafe, id);
    if (copyId) arrived.add(groupOf({ id: copyId, album_id }));
    tellDone();
  },
  async hasArrived({ id, triedAt, body: { channelId, content } }) {
    const { posts } = await api.getWallPosts({ limit: 50 });
    const named = posts.filter(({ client_id }) => client_id);
    const taken = new Set([...arrived, ...named.map(groupOf)]);
    // where the server doesn't return `client_id`, posts without words differ in nothing but their order
    const isThis = (post: Post) =>
      !taken.has(groupOf(post)) &&
      post.forwarded_chat?.id === channelId &&
      authorOf(post) === ownProfile.get()?.id &&
      (post.content ?? null) === content &&
      post.created_at >= (triedAt ?? "");
    const found = named.find(({ client_id }) => client_id === id) ?? posts.find(isThis);
    if (!found) return false;
    arrived.add(groupOf(found));
    tellDone();
    return true;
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
