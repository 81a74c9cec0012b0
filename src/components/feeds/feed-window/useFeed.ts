import { useEffect, useState } from "react";
import { takePendingSearchJump } from "@/components/conversation/message-search";
import { after, Cleanup, every } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { useStore } from "@/platform/store";
import { api } from "@/server/api";
import { getUserSocket, isAppFocused, onAppFocusChange } from "@/server/socket";
import type { FeedWindowProps } from ".";
import { type Feed, feedOf } from "./Feed";
import { authorOf, type Row, summaryOf } from "./rows";

/** With the socket open live events bring the news, and asking only catches what slipped through. */
const CHECK_MS = 3000;
const CONNECTED_PERIOD_MS = 30_000;
const READ_DELAY_MS = 400;
const JUMP_DELAY_MS = 300;

/** Keeps a chat's messages current while its window stands, and tells the page about them. */
export function useFeed({ chatId, userId, active = true, onLatest }: FeedWindowProps) {
  const [feed] = useState(() => feedOf(chatId, userId));
  const rows = useStore(feed.rows);
  const last = rows?.at(-1);

  useEffect(() => {
    const sync = () => void feed.sync();
    const cleanup = new Cleanup();
    const syncThis = ({ chat_id }: { chat_id?: string }) =>
      (!chat_id || String(chat_id) === chatId) && sync();
    cleanup.add(on("velk:ping", syncThis));
    cleanup.add(on("velk:read", syncThis));
    if (active) {
      sync();
      cleanup.add(on("velk:socket-open", sync));
      const period = () => (getUserSocket()?.isConnected() ? CONNECTED_PERIOD_MS : 0);
      cleanup.add(every(CHECK_MS, () => feed.isOlderThan(period()) && sync()));
    }
    return () => cleanup.run();
  }, [feed, chatId, active]);

  const isShown = rows !== null;
  useEffect(() => {
    if (!isShown) return;
    const frame = requestAnimationFrame(() => raise("velk:feed-ready", { chatId }));
    return () => cancelAnimationFrame(frame);
  }, [isShown, chatId]);

  // what is refused must not stand in the list as sent
  const sent = rows?.findLast(({ pending }) => !pending);
  const summary = sent && JSON.stringify(summaryOf(sent, userId));
  // biome-ignore lint/correctness/useExhaustiveDependencies: told when the message changes, not when the listener does
  useEffect(() => {
    if (summary) onLatest(chatId, JSON.parse(summary));
  }, [summary, chatId]);

  const unreadId = last && authorOf(last) !== userId && last.is_read === false ? last.id : null;
  useEffect(() => {
    if (!unreadId || !active) return;
    const read = () => void (isAppFocused() && api.markChatAsRead(chatId).catch(() => {}));
    const cleanup = new Cleanup();
    cleanup.add(after(READ_DELAY_MS, read));
    cleanup.add(onAppFocusChange(read));
    return () => cleanup.run();
  }, [unreadId, chatId, active]);

  // after each render: a hit may be picked in the chat that is open already
  useEffect(() => {
    const id = active && isShown && takePendingSearchJump(chatId);
    if (id) void jumpTo(feed, id);
  });

  return { feed, rows };
}

export const rowId = ({ id }: Pick<Row, "id">): string => `msg-${id}`;

async function jumpTo(feed: Feed, id: string): Promise<void> {
  const find = () => document.getElementById(rowId({ id }));
  if (!find()) await feed.reach(id).catch(() => {});
  after(JUMP_DELAY_MS, () => {
    const row = find();
    row?.scrollIntoView({ block: "center", behavior: "smooth" });
    row?.animate({ opacity: [1, 0.3, 1, 0.3, 1] }, { duration: 1600, delay: 400 });
  });
}
