import { sortByPlace } from "@/platform/ids";
import { authorOf, type Row } from "@/stores/conversation";

/** What one card shows: a post, or an album in order. */
export interface PostGroup {
  /** Stays the same when older pages bring earlier posts of the album. */
  id: string;
  keys: readonly string[];
}

/** Anybody could reuse an album's id: only together with the author it tells what belongs together. */
function albumOf(post: Row): string | null {
  const { album_id, file_url, voice_url, video_url, sticker } = post;
  const isPart = album_id && file_url && !voice_url && !video_url && !sticker?.file_url;
  return isPart ? `${album_id} ${authorOf(post)}` : null;
}

/** The cards of the given posts. Those that say the same as before are the same objects: they aren't drawn anew. */
export function groupPosts(posts: readonly Row[], before: readonly PostGroup[] = []): readonly PostGroup[] {
  const byId = new Map<string, string[]>();
  for (const post of posts) {
    const id = albumOf(post) ?? post._key;
    const album = byId.get(id);
    if (album) album.push(post._key);
    else byId.set(id, [post._key]);
  }
  const names = new Map(posts.map(({ _key, client_id }) => [_key, client_id ?? _key]));
  for (const keys of byId.values()) if (keys.length > 1) sortByPlace(keys, (key) => names.get(key)!);
  const known = new Map(before.map((group) => [group.id, group]));
  return [...byId].map(([id, keys]) => {
    const held = known.get(id);
    const isSame = held?.keys.length === keys.length && keys.every((key, at) => key === held.keys[at]);
    return isSame ? held : { id, keys };
  });
}
