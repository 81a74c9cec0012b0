import { after, Cleanup } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { api } from "@/server/api";
import type { Message, ReactionUpdate, ReadReceipt } from "@/server/api/records";
import { getUserSocket, isAppFocused, onAppFocusChange } from "@/server/socket";
import { onLatest, ownProfile } from "@/stores/chats";
import { conversationOf } from "../conversations";
import { returnUnsent } from "../outbox";
import { authorOf, isReadByOthers, summaryOf } from "../previews";
import type { Conversation, Row, RowList } from "../types";
import { waits } from "../waits";
import { loaderOf } from "./loader";
import { refreshRecord } from "./record";

const READ_DELAY_MS = 400;

const ownId = (): string => ownProfile.get()?.id ?? "";

/** The newest message that the server has, of those that are meant. */
function findNewest(list: RowList | null, isMeant: (row: Row) => boolean = () => true): Row | undefined {
  if (!list || list.hasNewer) return undefined;
  const key = list.order.findLast((each) => !list.byKey[each]!.delivery && isMeant(list.byKey[each]!));
  return list.byKey[key ?? ""];
}

/** Whether a frame brought enough of a message to show it before the next sync. */
const isWhole = (message: Message): boolean =>
  Boolean(message.id && message.created_at && message.sender?.id) &&
  [
    message.content,
    message.file_url,
    message.voice_url,
    message.video_url,
    message.sticker,
    message.action,
    message.geo_lat,
    message.cipher,
  ].some((part) => part != null && part !== "");

function applyRead(conversation: Conversation, { reader_id, read_at }: ReadReceipt): void {
  const own = ownId();
  if (String(reader_id) === own) return;
  const at = Date.parse(read_at) || Date.now();
  const rows = Object.values(conversation.list.get()?.byKey ?? {});
  const isRead = (row: Row) =>
    authorOf(row) === own && !row.delivery && !isReadByOthers(row) && Date.parse(row.created_at) <= at;
  const reader = { id: String(reader_id), read_at };
  conversation.change(
    rows.filter(isRead).map(({ _key }) => _key),
    (row) => ({ ...row, read_by: [...(row.read_by ?? []), reader] }),
  );
}

function applyReactions(conversation: Conversation, { message_id, reactions }: ReactionUpdate): void {
  const key = conversation.keyOf(String(message_id));
  if (!key) return;
  const own = ownId();
  const counted = reactions.map(({ users, ...reaction }) => ({
    ...reaction,
    mine: users?.map(String).includes(own) ?? false,
  }));
  conversation.change(key, (row) => ({ ...row, reactions: counted }));
}

/** Tells the chat list of the newest message, until undone. */
function reportLatest(conversation: Conversation): () => void {
  let reported = "";
  const report = () => {
    const newest = findNewest(conversation.list.get());
    const summary = newest && summaryOf(newest, ownId());
    const said = JSON.stringify(summary ?? null);
    if (!summary || said === reported) return;
    reported = said;
    onLatest(conversation.chatId, summary);
  };
  report();
  return conversation.list.subscribe(report);
}

/** Marks the chat as read while somebody looks at it and there is something unread, until undone. */
function markRead(conversation: Conversation): () => void {
  let stopWaiting = () => {};
  let markedId = "";
  const mark = () => {
    // one may have answered before it counted as read
    const isFromOthers = (row: Row) => ![undefined, ownId()].includes(authorOf(row));
    const newest = findNewest(conversation.list.get(), isFromOthers);
    if (newest?.is_read !== false || newest.id === markedId || !isAppFocused()) return;
    markedId = newest.id;
    api.markChatAsRead(conversation.chatId).catch(() => {
      markedId = "";
    });
  };
  const markSoon = () => {
    stopWaiting();
    stopWaiting = after(READ_DELAY_MS, mark);
  };
  const cleanup = new Cleanup();
  cleanup.add(() => stopWaiting());
  cleanup.add(conversation.list.subscribe(markSoon));
  cleanup.add(onAppFocusChange(markSoon));
  markSoon();
  return () => cleanup.run();
}

/** Asks for news again and again; without live events more often. */
function keepPolling(sync: () => Promise<boolean>): () => void {
  let stopWaiting = () => {};
  let isOver = false;
  const wait = () => {
    if (isOver) return;
    const delay = getUserSocket()?.isConnected() ? waits.connectedPoll : waits.poll;
    stopWaiting = after(delay, () => void sync().then(wait));
  };
  const restart = () => {
    stopWaiting();
    wait();
  };
  const stopListening = on("velk:socket-open", () => {
    void sync();
    restart();
  });
  wait();
  return () => {
    isOver = true;
    stopWaiting();
    stopListening();
  };
}

/**
 * Keeps a chat current for as long as a window shows it, until undone. A window that is kept but hidden still hears
 * of new messages; only the one in front asks by itself and marks as read.
 */
export function followConversation(chatId: string, isActive: boolean): () => void {
  const conversation = conversationOf(chatId);
  const { sync } = loaderOf(chatId);
  const syncAndReturn = async () => {
    const isAnswered = await sync();
    // only now is it known what of an earlier page's texts has arrived
    if (isAnswered) returnUnsent(chatId);
    return isAnswered;
  };
  const ifMeant =
    <Detail extends { chat_id?: string }>(act: (detail: Detail) => unknown) =>
    (detail: Detail) => {
      if (!detail.chat_id || String(detail.chat_id) === chatId) act(detail);
    };

  const cleanup = new Cleanup();
  cleanup.add(conversation.hold());
  cleanup.add(reportLatest(conversation));
  const hear = ({ message }: { chat_id?: string; message?: Message }) => {
    // the frame shows it at once, the sync stays the truth
    if (message && isWhole(message) && conversation.list.get()) {
      conversation.take({ from: "live", messages: [message] });
    }
    void sync();
  };
  cleanup.add(on("velk:ping", ifMeant(hear)));
  cleanup.add(
    on(
      "velk:read",
      ifMeant((receipt: ReadReceipt) => applyRead(conversation, receipt)),
    ),
  );
  cleanup.add(
    on(
      "velk:reaction",
      ifMeant((update: ReactionUpdate) => applyReactions(conversation, update)),
    ),
  );
  for (const name of ["velk:chatreq", "velk:secret", "velk:wallpaper", "velk:group"] as const) {
    cleanup.add(
      on(
        name,
        ifMeant(() => void refreshRecord(conversation)),
      ),
    );
  }
  if (isActive) {
    cleanup.add(keepPolling(syncAndReturn));
    cleanup.add(markRead(conversation));
    void syncAndReturn();
    void refreshRecord(conversation);
  }
  return () => cleanup.run();
}
