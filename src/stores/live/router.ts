import { Cleanup } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { isPhoneApp } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { appLog } from "@/platform/log";
import { toast } from "@/platform/toast";
import { readCache } from "@/server/cache";
import { forgetSharedReads } from "@/server/http";
import {
  connectUserSocket,
  isAppFocused,
  type SocketMessage,
  sendViewing,
  subscribeSocket,
} from "@/server/socket";
import { isKnownAsBlocked, isUserBlocked } from "@/stores/blocked";
import {
  chatKindOf,
  findChat,
  isChatMuted,
  type OpenChat,
  openChat,
  ownProfile,
  patchChats,
  patchOwnProfile,
  patchWall,
  refreshChats,
  refreshSoon,
  removeChat,
  showArrived,
} from "@/stores/chats";
import { playSound, showLocalNotification, startRov, stopRov } from "@/stores/notify";
import { petsEnabled } from "@/stores/pets";
import * as frames from "./frames";
import { withOwnReading, withPresence, withReadMark } from "./list-changes";
import { type Alert, alertFor, burstOf } from "./new-message";
import { isOursToTell, showWatchedChat } from "./tabs";
import { petText, removedChatText, vibeText } from "./toasts";

const NOTIFICATION_VOLUME = 0.6;
/** In a rain of messages their sounds would lie over each other. */
const ONE_SOUND_MS = 100;
/**
 * Who reads a chat is told of it twice: that they have read, and that something has changed. The list shows the first
 * by itself, and with a chat open that comes after every message.
 */
const SAME_NEWS_MS = 100;

/** One kind of event: what it says, and what follows from it. */
const kind =
  <Told>(reader: (fields: frames.Fields) => Told | null, act: (told: Told, ownId: string) => void) =>
  (fields: frames.Fields, ownId: string): void => {
    const told = reader(fields);
    if (told) act(told, ownId);
    else appLog.warn(`live: a damaged "${String(fields.type)}"`);
  };

/** When the server last told that the user has read something, ms since the epoch. */
let ownReadingAt = 0;

/** The names are the server's. */
const kinds: Record<string, ReturnType<typeof kind>> = {
  reaction: kind(frames.readReaction, (reaction) => raise("velk:reaction", { ...reaction, at: Date.now() })),
  chat_request: kind(frames.readChatEvent, (event) => {
    void refreshChats();
    raise("velk:chatreq", event);
  }),
  chat_removed: kind(frames.readRemoval, ({ chatId, by, reason }, ownId) => {
    const open = openChat.get();
    const wasOpen = open?.id === chatId;
    const chat = findChat(chatId);
    const chatKind = chat?.kind ?? (chat?.is_group ? "group" : open?.kind);
    removeChat(chatId);
    if (wasOpen) {
      openChat.set(null);
      if (by !== ownId) toast(removedChatText(reason, chatKind));
    }
    void refreshChats();
  }),
  group_updated: kind(frames.readChatEvent, (event) => {
    void refreshChats();
    raise("velk:group", event);
  }),
  secret_chat: kind(frames.readChatEvent, (event) => {
    void refreshChats();
    raise("velk:secret", event);
  }),
  wallpaper: kind(frames.readChatEvent, (event) => raise("velk:wallpaper", event)),
  inline_results: kind(frames.readInlineResults, (results) => raise("velk:inline", results)),
  read: kind(frames.readReceipt, (receipt, ownId) => {
    patchChats((chat) => withReadMark(chat, receipt));
    if (receipt.reader_id === ownId) {
      patchChats((chat) => withOwnReading(chat, receipt));
      ownReadingAt = Date.now();
    }
    raise("velk:read", receipt);
  }),
  presence: kind(frames.readPresence, ({ userId, isOnline }) =>
    patchChats((chat) => withPresence(chat, userId, isOnline)),
  ),
  wall_ban: kind(frames.readWallBan, ({ ban }) => {
    patchWall({ ban });
    raise("velk:wall-ban", ban);
    const text = ban
      ? translate("Вам запретили писать на Стену")
      : translate("Вам снова можно писать на Стену");
    toast(text, { id: "wall-ban" });
  }),
  vibe: kind(frames.readVibe, ({ name, score }) => {
    toast.success(vibeText(name), {
      id: "vibe",
      description: translate("Вайбометр: {n}", { n: score }),
    });
    patchOwnProfile({ vibe: score });
  }),
  pet: kind(frames.readPetEvent, (event, ownId) => {
    const text = petsEnabled() && !isUserBlocked(event.by?.id) && petText(event, ownId);
    if (text) toast(text, { id: "pet" });
  }),
  rov: kind(frames.readRoar, ({ isOn, name }) => (isOn ? startRov(name) : stopRov())),
  chat_changed: () => {
    if (Date.now() - ownReadingAt < SAME_NEWS_MS) refreshSoon();
    else void refreshChats();
  },
};

/** Opens the chat of a notification: on the chat page at once, from any other screen by going there. */
function openNotified({ id, ...rest }: OpenChat): void {
  if (location.pathname === "/chat") openChat.set({ id, ...rest });
  else navigate("/chat", { state: { chatId: id, ...rest } });
}

let lastSound = { url: "", at: 0 };

function playOnce(url: string): void {
  const now = Date.now();
  if (url === lastSound.url && now - lastSound.at < ONE_SOUND_MS) return;
  lastSound = { url, at: now };
  void playSound(url, { volume: NOTIFICATION_VOLUME });
}

/** Shows and sounds the alert, unless another tab does. */
async function tellUser(alert: Alert, news: frames.NewMessage): Promise<void> {
  const { message, chatId, chatKind, senderId } = news;
  if (!message || (senderId && (await isKnownAsBlocked(senderId)))) return;
  if (!(await isOursToTell(message.id, chatId))) return;
  const { sound, ...notification } = alert;
  showLocalNotification({
    ...notification,
    ...(chatId && { tag: chatId }),
    onClick() {
      if (chatId) openNotified({ id: chatId, kind: chatKind ?? chatKindOf(chatId), title: alert.title });
    },
  });
  // phones get a push message, which brings its own sound
  if (sound && !isPhoneApp()) playOnce(sound);
}

function onNewMessage(frame: SocketMessage, ownId: string): void {
  const news = frames.readNewMessage(frame);
  const { message, chatId } = news;
  if (isUserBlocked(news.senderId ?? undefined)) {
    // an open chat holds it all the same: it shows when they are let in again
    if (chatId) raise("velk:ping", { chat_id: chatId, ...(message && { message }) });
    refreshSoon();
    return;
  }
  if (message?.created_at && chatId) showArrived(chatId, message, ownId);
  else void refreshChats();
  const burst = burstOf(news, ownId);
  if (burst) raise("velk:burst", burst);
  const isWatching = isAppFocused() && chatId !== null && openChat.get()?.id === chatId;
  if (chatId) raise("velk:ping", { chat_id: chatId, ...(message && { message }) });

  const chat = chatId ? findChat(chatId) : undefined;
  const alert = alertFor(news, {
    ownId,
    chat,
    isMuted: isChatMuted(chat),
    isWatching,
    wantsSilence: readCache("user")?.notify_silent === true,
  });
  if (alert) void tellUser(alert, news);
}

function onFrame(frame: SocketMessage, ownId: string): void {
  forgetSharedReads(); // a reply from before the news would hide it until the next
  const fields = frames.isFields(frame.data) ? frame.data : {};
  const type = String(fields.type);
  if (Object.hasOwn(kinds, type)) kinds[type]?.(fields, ownId);
  else if (type === "new_message" || frame.type === "new_message") onNewMessage(frame, ownId);
}

function listenAs(userId: string): () => void {
  const cleanup = new Cleanup();
  connectUserSocket(userId);
  cleanup.add(() => sendViewing(null));
  cleanup.add(subscribeSocket((frame) => onFrame(frame, userId)));
  cleanup.add(showWatchedChat());
  return () => cleanup.run();
}

/**
 * Turns what the server tells into changes of the list, window events, toasts, notifications and sounds, from the
 * moment the own profile is known until the returned stop.
 */
export function routeSocketEvents(): () => void {
  let userId: string | undefined;
  let stop = () => {};
  const follow = () => {
    const nextId = ownProfile.get()?.id;
    if (nextId === userId) return;
    userId = nextId;
    stop();
    stop = nextId ? listenAs(nextId) : () => {};
  };
  const unsubscribe = ownProfile.subscribe(follow);
  follow();
  return () => {
    unsubscribe();
    stop();
  };
}
