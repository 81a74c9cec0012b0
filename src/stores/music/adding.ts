import { withoutExtension } from "@/platform/files";
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import { isOfComment, type PlayerTrack } from "@/stores/player";
import { musicLists, refreshPlaylists } from "./lists";
import { playlistDisplayName } from "./texts";

/** Something that can be put into a playlist: a message's sound file, or a track of any playlist. */
export type PlaylistPickItem = {
  /** Unique in its list. */
  key: string;
  title: string;
} & (
  | { message: string; track?: undefined }
  | {
      track: string;
      /** Of the share link by which the track was found. */
      token?: string;
    }
);

/** A sound file's name as a title. */
export const fileTitle = (name: string | null | undefined): string =>
  withoutExtension(name ?? "") || translate("Аудиофайл");

/** A file opened from a secret chat: its address works only on this page. */
export const isOnlyHere = ({ raw }: Pick<PlayerTrack, "raw">): boolean => raw.startsWith("blob:");

/** null for voice messages, files of secret chats and those of comments, which no playlist can take. */
export function toPlaylistPickItem(track: PlayerTrack): PlaylistPickItem | null {
  const { id, title, source, kind, token } = track;
  if (kind === "voice" || isOnlyHere(track) || isOfComment(track)) return null;
  const item = { key: id, title };
  return source === "message" ? { ...item, message: id } : { ...item, track: id, ...(token && { token }) };
}

/**
 * Adds the items one after another and shows one toast at the end. False when none was added. Without a name the toast
 * uses the one that the server gives.
 */
export async function addToPlaylist(
  items: readonly PlaylistPickItem[],
  playlist: { id?: string; name?: string },
): Promise<boolean> {
  let { name } = playlist;
  let added = 0;
  let known = 0;
  const failures: unknown[] = [];
  for (const item of items) {
    try {
      const reply = await (item.track === undefined
        ? api.addTrackFromMessage(item.message, playlist.id)
        : api.addTrackFromPublic(item.track, item.token, playlist.id));
      if (reply.already) known += 1;
      else added += 1;
      if (reply.playlist) name ??= playlistDisplayName(reply.playlist);
    } catch (error) {
      failures.push(error);
    }
  }
  const failed = failures.length;
  if (added > 0 && musicLists.get().playlists) void refreshPlaylists();
  if (failed === items.length) {
    toastFailure(failures[0], "Не удалось добавить");
    return false;
  }
  if (added > 0) toast.success(addedText(name ?? "", items.length, added, known));
  else if (failed === 0) toast.success(translate(known > 1 ? "Все уже в плейлисте" : "Уже в плейлисте"));
  if (failed > 0) toast.error(translate("Не добавилось: {n}", { n: failed }));
  return true;
}

function addedText(name: string, wanted: number, n: number, k: number): string {
  if (wanted === 1) return translate("Добавлено в «{name}»", { name });
  return k > 0
    ? translate("В «{name}» добавлено: {n}, уже были: {k}", { name, n, k })
    : translate("В «{name}» добавлено: {n}", { name, n });
}
