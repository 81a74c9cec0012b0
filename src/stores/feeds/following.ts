import { Cleanup, every } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { api } from "@/server/api";
import { fetchWall } from "@/stores/chats";
import { feedOf } from "./feeds";

/** New posts announce themselves in no other way. */
const REFRESH_MS = 5000;

/** Keeps a feed current for as long as somebody looks at it, until undone. */
export function followFeed(chatId: string, isWall: boolean): () => void {
  const feed = feedOf(chatId, isWall);
  const cleanup = new Cleanup();
  if (isWall) {
    // at both ends: what came while one read has been seen as well
    const markSeen = () => void api.markWallSeen().then(fetchWall);
    markSeen();
    cleanup.add(markSeen);
  }
  feed.open();
  void feed.loadFeed();
  // another name, or another role for this user
  cleanup.add(on("velk:group", ({ chat_id }) => String(chat_id) === chatId && feed.readRecord()));
  cleanup.add(every(REFRESH_MS, () => void feed.loadFeed()));
  return () => cleanup.run();
}
