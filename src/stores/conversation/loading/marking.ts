import { after, Cleanup } from "@/platform/cleanup";
import { api } from "@/server/api";
import { isAppFocused, onAppFocusChange } from "@/server/socket";
import type { Conversation } from "../types";
import { findNewest } from "./newest";
import { isFromOthers } from "./others";

const AFTER_NEWS_MS = 400;
/** A chat that is in front for less than this doesn't count as read. */
const AFTER_RETURN_MS = 600;

/** Marks the chat as read while somebody looks at it and there is something unread, until undone. */
export function markRead(conversation: Conversation): () => void {
  let stopWaiting = () => {};
  let markedId = "";
  const mark = () => {
    // an own message may be newer than the unread one, when somebody answers at once
    const newest = findNewest(conversation.list.get(), isFromOthers);
    if (newest?.is_read !== false || newest.id === markedId || !isAppFocused()) return;
    markedId = newest.id;
    api.markChatAsRead(conversation.chatId).catch(() => {
      markedId = "";
    });
  };
  const markAfter = (ms: number) => () => {
    stopWaiting();
    stopWaiting = after(ms, mark);
  };
  const cleanup = new Cleanup();
  cleanup.add(() => stopWaiting());
  cleanup.add(conversation.list.subscribe(markAfter(AFTER_NEWS_MS)));
  cleanup.add(onAppFocusChange(markAfter(AFTER_RETURN_MS)));
  markAfter(AFTER_RETURN_MS)();
  return () => cleanup.run();
}
