import { after } from "@/platform/cleanup";
import { keepIdentities } from "@/platform/identity";
import { appLog, describeLogValue } from "@/platform/log";
import { firstApi as api, hasAccessToken } from "@/server/api";
import type { Chat, LastMessageSummary, UnreadCounts } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { dismissReadChatNotifications } from "@/stores/notify";
import { type NotedChanges, noteChanges, patchChat } from "./changing";
import { recentlyClosed } from "./closed";
import {
  applyUnreadCounts,
  onlyChats,
  overlayLatest,
  sortChats,
  toTimestamp,
  withoutUnread,
} from "./merging";
import { dropOldReports, latestReportOf, latestSummaries, rememberReport } from "./reports";
import { rememberSealed } from "./sealed";
import { chatList, findChat, isChatListKnown, openChat } from "./state";
import { storeChatsSoon } from "./storing";

/** A refresh is given up after this time: one on a dead connection would end all refreshing. */
const PATIENCE_MS = 30_000;
/** How long the list waits for its counters, so that both are drawn at once. */
const COUNTERS_GRACE_MS = 300;
/** After news that the list shows already the refresh waits this long: many messages in a row cost one request. */
const SOON_MS = 3000;
/** A list this young is as good as a new one. */
const FRESH_MS = 5000;

let begunRefreshes = 0;
let begunAt = 0;
let refreshedAt = Number.NEGATIVE_INFINITY;
let running: Promise<void> | null = null;
/** The one refresh that follows the running one, for all who asked meanwhile. */
let following: Promise<void> | null = null;
let stopSoon: (() => void) | null = null;

/** Whether the list has just come, or is about to. */
export const isListFresh = (): boolean => Date.now() - (running ? begunAt : refreshedAt) <= FRESH_MS;

function dismissRead(): void {
  if (typeof document === "undefined" || document.visibilityState !== "visible") return;
  dismissReadChatNotifications((chatId) => {
    const chat = findChat(chatId);
    return !chat || Boolean(chat.unread_count);
  });
}

/** Shows what the server has answered, with everything that happened since it was asked. */
function takeList(list: Chat[], counts: UnreadCounts | null, changes: NotedChanges, refresh: number): void {
  const seen = { openId: openChat.get()?.id, closed: recentlyClosed(), now: Date.now() };
  const fresh = changes.layOver(applyUnreadCounts(onlyChats(list), counts, seen));
  rememberSealed(fresh);
  dropOldReports(refresh, openChat.get()?.id);
  chatList.set((held) => keepIdentities(held, overlayLatest(fresh, latestSummaries())));
  storeChatsSoon();
  dismissRead();
}

async function readList(changes: NotedChanges): Promise<void> {
  if (!hasAccessToken()) return;
  begunRefreshes += 1;
  const refresh = begunRefreshes;
  const untilCounted = noteChanges();
  const counting = api.getUnreadCount
    .with({ limitMs: PATIENCE_MS })()
    .catch(() => null)
    .finally(untilCounted.end);
  const list = await api.getChats();
  const grace = new Promise<"late">((resolve) => void after(COUNTERS_GRACE_MS, () => resolve("late")));
  const counts = await Promise.race([counting, grace]);
  if (!changes.isOpen()) return; // the refresh was given up as dead: a newer one has brought the list
  takeList(list, counts === "late" ? null : counts, changes, refresh);
  isChatListKnown.set(true);
  refreshedAt = Date.now();
  if (counts !== "late") return;
  void counting.then((late) => {
    // a newer refresh brings its own counters
    if (late && refresh === begunRefreshes) takeList(list, late, untilCounted, refresh);
  });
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

/** Refreshes in a moment, unless something else does before. */
export function refreshSoon(): void {
  stopSoon ??= after(SOON_MS, () => void refreshChats());
}

async function refresh(): Promise<void> {
  stopSoon?.();
  stopSoon = null;
  begunAt = Date.now();
  const changes = noteChanges();
  let stopWaiting = () => {};
  const tooLong = new Promise<never>((_, reject) => {
    stopWaiting = after(PATIENCE_MS, () => {
      forgetSharedReads(); // the next refresh would join the same request
      reject(new Error("no answer"));
    });
  });
  running = Promise.race([readList(changes), tooLong]);
  try {
    await running;
  } catch (error) {
    appLog.error(`Error refreshing chats: ${describeLogValue(error)}`);
  } finally {
    changes.end();
    stopWaiting();
    running = null;
  }
}

/** The refresh under way, else a new one; fails when the list can't be had. */
export async function awaitRefresh(): Promise<void> {
  if (!running) void refreshChats();
  await running;
}

/** A copy of a message that is still on its way has an id of this form; the server knows nothing of it. */
const isOnItsWay = ({ id }: LastMessageSummary): boolean => id.startsWith("pending-");

/** A chat window reports its newest message. */
export function onLatest(chatId: string, summary: LastMessageSummary): void {
  if (isOnItsWay(summary)) return; // it may fail: the list would go on showing it as sent
  const isLastGone = toTimestamp(summary.created_at) < toTimestamp(latestReportOf(chatId));
  rememberReport(chatId, summary, begunRefreshes);
  // the newest message was deleted: only the server knows the preview and the counter of the list now
  if (isLastGone) void refreshChats();
  const isOpen = openChat.get()?.id === chatId;
  chatList.set((held) => {
    const latest = overlayLatest(held, latestSummaries());
    // hidden windows report too: only the open chat's messages have been read
    const read = isOpen ? latest.map((chat) => (chat.id === chatId ? withoutUnread(chat) : chat)) : latest;
    return keepIdentities(held, sortChats(read));
  });
  storeChatsSoon();
}

/** Shows and stores what the server has agreed to change in a chat. */
export function acceptChange(
  chatId: string,
  change: Partial<
    Pick<Chat, "pinned_at" | "muted" | "muted_until" | "name" | "avatar_url" | "notify_sound" | "pet_limit">
  >,
): void {
  patchChat(chatId, change);
  storeChatsSoon();
}
