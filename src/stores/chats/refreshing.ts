import { after } from "@/platform/cleanup";
import { appLog, describeLogValue } from "@/platform/log";
import { api } from "@/server/api";
import type { Chat, LastMessageSummary } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { dismissReadChatNotifications } from "@/stores/notify";
import { type Change, rememberAgreed, withAgreed } from "./agreed";
import { keepIdentities } from "./identity";
import { applyUnreadCounts, onlyChats, overlayLatest, sortChats, withoutUnread } from "./merging";
import { recentlyClosed } from "./reading";
import { dropOldReports, latestSummaries, rememberReport } from "./reports";
import { rememberSealed } from "./sealed";
import { chatList, isChatListKnown, openChat, ownProfile, patchChat } from "./state";
import { storeChatsSoon } from "./storing";

/** Requests have no time limit of their own: one on a dead connection must not end all refreshing. */
const PATIENCE_MS = 30_000;

let begunRefreshes = 0;
/** The refresh whose list is held. */
let heldRefresh = 0;
let refreshedAt = 0;
let running: Promise<void> | null = null;
/** The one more that was asked for during the running refresh. */
let following: Promise<void> | null = null;

/** When the list last came from the server, ms since the epoch. */
export const lastRefreshAt = (): number => refreshedAt;

/** The list with the server's unread counters, where the server can know them. */
export async function mergeUnreadCounts(list: readonly Chat[]): Promise<readonly Chat[]> {
  const counts = await api.getUnreadCount().catch(() => null);
  const openId = openChat.get()?.id;
  return applyUnreadCounts(list, counts, { openId, closed: recentlyClosed(), now: Date.now() });
}

function dismissRead(): void {
  if (typeof document === "undefined" || document.visibilityState !== "visible") return;
  const read = new Set(chatList.get().flatMap(({ id, unread_count }) => (unread_count ? [] : [id])));
  dismissReadChatNotifications((chatId) => !read.has(chatId));
}

async function readList(): Promise<void> {
  if (!ownProfile.get()) return;
  begunRefreshes += 1;
  const refresh = begunRefreshes;
  const fresh = withAgreed(onlyChats(await api.getChats()), refresh);
  const counted = await mergeUnreadCounts(fresh);
  if (refresh < heldRefresh) return; // given up for dead, it came after a newer one
  heldRefresh = refresh;
  rememberSealed(fresh);
  dropOldReports(refresh, openChat.get()?.id);
  chatList.set((held) => keepIdentities(held, overlayLatest(counted, latestSummaries())));
  isChatListKnown.set(true);
  refreshedAt = Date.now();
  storeChatsSoon();
  dismissRead();
}

/** Refreshes now, or once more after the running refresh, which may have missed the reason. */
export function refreshChats(): Promise<void> {
  if (!running) return refresh();
  following ??= running
    .catch(() => {})
    .then(() => {
      following = null;
      return refreshChats();
    });
  return following;
}

async function refresh(): Promise<void> {
  let stopWaiting = () => {};
  const tooLong = new Promise<never>((_, reject) => {
    stopWaiting = after(PATIENCE_MS, () => {
      forgetSharedReads(); // the next refresh would join the same request
      reject(new Error("no answer"));
    });
  });
  running = Promise.race([readList(), tooLong]);
  try {
    await running;
  } catch (error) {
    appLog.error(`Error refreshing chats: ${describeLogValue(error)}`);
  } finally {
    stopWaiting();
    running = null;
  }
}

/** The refresh under way, else a new one; fails when the list can't be had. */
export async function awaitRefresh(): Promise<void> {
  if (!running) void refreshChats();
  await running;
}

/** A chat window reports its newest message. */
export function onLatest(chatId: string, summary: LastMessageSummary): void {
  rememberReport(chatId, summary, begunRefreshes);
  const isOpen = openChat.get()?.id === chatId;
  chatList.set((held) => {
    const latest = overlayLatest(held, latestSummaries());
    // windows that are mounted but hidden report too: nobody has read their messages
    const read = isOpen ? latest.map((chat) => (chat.id === chatId ? withoutUnread(chat) : chat)) : latest;
    return keepIdentities(held, sortChats(read));
  });
  storeChatsSoon();
}

/** Shows and stores what the server has agreed to change in a chat. */
export function acceptChange(chatId: string, change: Change): void {
  rememberAgreed(chatId, change, begunRefreshes);
  patchChat(chatId, change);
  storeChatsSoon();
}
