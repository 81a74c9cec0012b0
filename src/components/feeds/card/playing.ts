import { isAudioFile } from "@/components/content/attachments";
import { withoutExtension } from "@/platform/files";
import { translate } from "@/platform/i18n";
import type { Row } from "@/stores/conversation";
import { type PlayerTrack, playQueue } from "@/stores/player";

function trackOf({ id, file_url, file_name, sender }: Row): PlayerTrack {
  const title = withoutExtension(file_name || translate("Аудио"));
  return { id, raw: file_url ?? "", title, artist: sender?.username, source: "message" };
}

function voiceOf({ id, chat, voice_url, voice_duration, sender }: Row): PlayerTrack {
  return {
    id,
    raw: voice_url ?? "",
    title: translate("Голосовое сообщение"),
    artist: sender?.username,
    source: "message",
    kind: "voice",
    duration: voice_duration ?? undefined,
    chatId: chat,
  };
}

/** Plays a post's track and then those after it, of the posts that the reader sees; a voice message plays alone. */
export function playPosts(posts: readonly Row[], key: string, fromSeconds = 0): void {
  const played = posts.find(({ _key }) => _key === key);
  if (played?.voice_url) {
    void playQueue([voiceOf(played)], 0, { at: fromSeconds });
    return;
  }
  const tracks = posts.filter(({ file_url, file_name }) => file_url && isAudioFile(file_name, file_url));
  const start = tracks.findIndex(({ _key }) => _key === key);
  void playQueue(tracks.map(trackOf), Math.max(0, start));
}
