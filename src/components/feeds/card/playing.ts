import { isAudioFile } from "@/components/content/attachments";
import type { Row } from "@/stores/conversation";
import { musicTrackOf, playQueue, voiceTrackOf } from "@/stores/player";

/** Plays a post's track and then those after it, of the posts that the reader sees; a voice message plays alone. */
export function playPosts(posts: readonly Row[], key: string, fromSeconds = 0): void {
  const played = posts.find(({ _key }) => _key === key);
  if (played?.voice_url) {
    void playQueue([voiceTrackOf(played, played.chat)], 0, { at: fromSeconds });
    return;
  }
  const tracks = posts.filter(({ file_url, file_name }) => file_url && isAudioFile(file_name, file_url));
  const start = tracks.findIndex(({ _key }) => _key === key);
  void playQueue(tracks.map(musicTrackOf), Math.max(0, start));
}
