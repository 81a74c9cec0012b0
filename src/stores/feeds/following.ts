import { after, Cleanup, every } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { api } from "@/server/api";
import { fetchWall, wallState } from "@/stores/chats";
import { prepareSounds } from "@/stores/notify";
import { feedOf } from "./feeds";

/** New posts announce themselves in no other way. */
const REFRESH_MS = 5000;

/** Browsers take a longer wait for none at all. */
const LONGEST_WAIT_MS = 2 ** 31 - 1;

/** Asks whether the user may write again as soon as their ban should be over. */
function awaitBanEnd(): () => void {
  let stopWaiting = () => {};
  const wait = () => {
    stopWaiting();
    const leftMs = Date.parse(wallState.get()?.ban?.until ?? "") - Date.now();
    if (leftMs > 0 && leftMs < LONGEST_WAIT_MS) stopWaiting = after(leftMs, () => void fetchWall());
  };
  wait();
  const cleanup = new Cleanup();
  cleanup.add(wallState.subscribe(wait));
  cleanup.add(() => stopWaiting());
  return () => cleanup.run();
}

/** Keeps a feed current for as long as somebody looks at it, until undone. */
export function followFeed(chatId: string, isWall: boolean): () => void {
  const feed = feedOf(chatId, isWall);
  const cleanup = new Cleanup();
  if (isWall) {
    const countNew = () => wallState.get()?.new_count ?? 0;
    /** How many posts still counted as new after the last mark; infinite while a mark is under way. */
    let rest = Number.POSITIVE_INFINITY;
    const markSeen = async () => {
      rest = Number.POSITIVE_INFINITY;
      await api.markWallSeen();
      await fetchWall();
      rest = countNew();
    };
    void markSeen();
    cleanup.add(() => void markSeen());
    // posts that arrive while the Wall is open have been seen as well
    cleanup.add(wallState.subscribe(() => countNew() > rest && void markSeen()));
    cleanup.add(awaitBanEnd());
  }
  feed.open();
  void feed.loadFeed();
  // the channel's name or this user's role has changed
  cleanup.add(on("velk:group", ({ chat_id }) => String(chat_id) === chatId && feed.readRecord()));
  // muted from the chat list, which stands beside the feed on wide screens
  cleanup.add(
    on("velk:chat-muted", (chat) => chat.chatId === chatId && feed.patchChannel({ muted: chat.muted })),
  );
  cleanup.add(prepareSounds());
  cleanup.add(every(REFRESH_MS, () => void feed.loadFeed()));
  return () => cleanup.run();
}
