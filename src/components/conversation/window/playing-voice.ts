import { rowId } from "@/components/conversation/row";
import { raise } from "@/platform/events";
import { currentTrack, getPlayerState, setOpenChat, subscribePlayer } from "@/stores/player";

/** The floating player stays away while a voice message of the open chat plays. Until undone. */
export function tellOpenChat(chatId: string): () => void {
  setOpenChat(chatId);
  return () => {
    if (getPlayerState().openChat === chatId) setOpenChat(null);
  };
}

function isInView(row: Element): boolean {
  const feed = row.closest(".chat-scroll")?.getBoundingClientRect();
  const { top, bottom } = row.getBoundingClientRect();
  return feed !== undefined && top >= feed.top && bottom <= feed.bottom;
}

/** When the next voice message of this chat begins, it comes into view. Until undone. */
export function followPlayingVoice(chatId: string): () => void {
  let playing = currentTrack()?.id;
  return subscribePlayer(() => {
    const track = currentTrack();
    if (track?.id === playing) return;
    playing = track?.id;
    if (track?.kind !== "voice" || track.chatId !== chatId) return;
    const row = document.getElementById(rowId(track));
    // the feed scrolls itself: it would take any other scrolling for the user leaving its end
    if (row && !isInView(row)) raise("velk:reveal", row);
  });
}
