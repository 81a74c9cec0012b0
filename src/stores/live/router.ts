import { afterNews } from "@/platform/after-paint";
import { Cleanup } from "@/platform/cleanup";
import { type ChatEvent, raise } from "@/platform/events";
import { isPhoneApp } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { noteMessage } from "@/platform/rain";
import { toast } from "@/platform/toast";
import { showPage } from "@/platform/viewport";
import { connectUserSocket, isAppFocused, sendViewing } from "@/server/socket";
import { isKnownAsBlocked, isUserBlocked } from "@/stores/blocked";
import {
  chatKindOf,
  findChat,
  isChatMuted,
  type OpenChat,
  openChat,
  patchChats,
  patchWall,
  refreshChats,
  refreshSoon,
  removeChat,
  showArrived,
} from "@/stores/chats";
import { playSound, showLocalNotification, startRov, stopRov } from "@/stores/notify";
import { ownProfile, patchOwnProfile } from "@/stores/profile";
import { liveKinds, type NewMessage } from "./frames";
import type { LiveKind } from "./kinds";
import { withOwnReading, withPresence, withReadMark } from "./list-changes";
import { type Alert, alertFor, burstOf } from "./new-message";
import { isOursToTell, showTab } from "./tabs";
import { petText, removedChatText, vibeText } from "./toasts";

const NOTIFICATION_VOLUME = 0.6;
/** The same sound plays only once within this time, about its own length: many messages would play it over itself. */
const ONE_SOUND_MS = 750;
/**
 * After reading a chat the server tells the user twice: that they have read it, and that the chat has changed. The list
 * shows the first by itself, so a second one within this time refreshes it only later.
 */
const SAME_NEWS_MS = 100;

/** When the server last told that the user has read something, by the page's clock. */
let ownReadingAt = Number.NEGATIVE_INFINITY;

/** Chats that were deleted or left in this run. Of some the device still has messages, which nobody should see. */
const removed = new Set<string>();
const isRemoved = (chatId: string): boolean => removed.has(chatId) && !findChat(chatId);

/** What follows from each kind of event, until undone. */
function actOnEvents(): () => void {
  const cleanup = new Cleanup();
  /** Refreshes the list, since the event tells only part of the change, and tells the chat's screens. */
  const passOn = (kind: LiveKind<ChatEvent>, event: "velk:chatreq" | "velk:group" | "velk:secret") =>
    cleanup.add(
      kind.hear((detail) => {
        void refreshChats();
        raise(event, detail);
      }),
    );
  passOn(liveKinds.chatRequest, "velk:chatreq");
  passOn(liveKinds.groupUpdated, "velk:group");
  passOn(liveKinds.secretChat, "velk:secret");
  cleanup.add(liveKinds.reaction.hear((reaction) => raise("velk:reaction", { ...reaction, at: Date.now() })));
  cleanup.add(liveKinds.wallpaper.hear((event) => raise("velk:wallpaper", event)));
  cleanup.add(liveKinds.inlineResults.hear((results) => raise("velk:inline", results)));
  cleanup.add(
    liveKinds.chatRemoved.hear(({ chatId, by, reason }, ownId) => {
      const open = openChat.get();
      const wasOpen = open?.id === chatId;
      const chat = findChat(chatId);
      const chatKind = chat?.kind ?? (chat?.is_group ? "group" : open?.kind);
      removeChat(chatId);
      removed.add(chatId);
      if (wasOpen) {
        openChat.set(null);
        if (by !== ownId) toast(removedChatText(reason, chatKind));
      }
      void refreshChats();
    }),
  );
  cleanup.add(
    liveKinds.read.hear((receipt, ownId) => {
      patchChats((chat) => withReadMark(chat, receipt));
      if (receipt.reader_id === ownId) {
        patchChats((chat) => withOwnReading(chat, receipt));
        ownReadingAt = performance.now();
      }
      raise("velk:read", receipt);
    }),
  );
  cleanup.add(
    liveKinds.presence.hear(({ userId, isOnline }) =>
      patchChats((chat) => withPresence(chat, userId, isOnline)),
    ),
  );
  cleanup.add(
    liveKinds.wallBan.hear(({ ban }) => {
      patchWall({ ban });
      raise("velk:wall-ban", ban);
      const text = ban
        ? translate("Вам запретили писать на Стену")
        : translate("Вам снова можно писать на Стену");
      toast(text, { id: "wall-ban" });
    }),
  );
  cleanup.add(
    liveKinds.vibe.hear(({ name, score }) => {
      toast.success(vibeText(name), {
        id: "vibe",
        description: translate("Вайбометр: {n}", { n: score }),
      });
      patchOwnProfile({ vibe: score });
    }),
  );
  cleanup.add(
    liveKinds.pet.hear((event, ownId) => {
      const text = !isUserBlocked(event.by?.id) && petText(event, ownId);
      if (text) toast(text, { id: "pet" });
    }),
  );
  cleanup.add(liveKinds.roar.hear(({ isOn, name }) => (isOn ? startRov(name) : stopRov())));
  cleanup.add(
    liveKinds.chatChanged.hear(() => {
      if (performance.now() - ownReadingAt < SAME_NEWS_MS) refreshSoon();
      else void refreshChats();
    }),
  );
  cleanup.add(liveKinds.newMessage.hear(onNewMessage));
  return () => cleanup.run();
}

/** Opens the chat of a notification: on the chat page at once, from any other screen by going there. */
function openNotified({ id, ...rest }: OpenChat): void {
  showPage();
  if (location.pathname === "/chat") openChat.set({ id, ...rest });
  else navigate("/chat", { state: { chatId: id, ...rest } });
}

/** By the page's clock: the system's may be set back by hours, and all that time no message would sound. */
let lastSound = { url: "", at: 0 };

function playOnce(url: string): void {
  const now = performance.now();
  if (url === lastSound.url && now - lastSound.at < ONE_SOUND_MS) return;
  lastSound = { url, at: now };
  void playSound(url, { volume: NOTIFICATION_VOLUME });
}

/** Shows and sounds the alert, unless another tab does. */
async function tellUser(alert: Alert, { message, chatId, chatKind, senderId }: NewMessage): Promise<void> {
  if (!message || (senderId && (await isKnownAsBlocked(senderId)))) return;
  if (!(await isOursToTell(message.id, chatId))) return;
  const { sound, ...notification } = alert;
  showLocalNotification({
    ...notification,
    ...(chatId && { tag: chatId }),
    onClick() {
      if (chatId && !isRemoved(chatId))
        openNotified({ id: chatId, kind: chatKind ?? chatKindOf(chatId), title: alert.title });
    },
  });
  // phones get a push message, which brings its own sound
  if (sound && !isPhoneApp()) playOnce(sound);
}

function onNewMessage(news: NewMessage, ownId: string): void {
  const { message, chatId } = news;
  noteMessage();
  if (isUserBlocked(news.senderId ?? undefined)) {
    // an open chat still takes the message: it shows once this person is no longer blocked
    if (chatId) raise("velk:ping", { chat_id: chatId, ...(message && { message }) });
    refreshSoon();
    return;
  }
  const burst = burstOf(news, ownId);
  if (burst) raise("velk:burst", burst);
  const isOpen = chatId !== null && openChat.get()?.id === chatId;
  const isWatching = isOpen && isAppFocused();
  if (chatId) raise("velk:ping", { chat_id: chatId, ...(message && { message }) });

  const list = () => {
    if (message?.created_at && chatId) showArrived(chatId, message, ownId);
    else void refreshChats();
  };
  // the open chat's window shows the message before the list does: people look there
  if (isOpen) afterNews(list);
  else list();
  if (isWatching) return;
  const tell = () => {
    const chat = chatId ? findChat(chatId) : undefined;
    const alert = alertFor(news, {
      ownId,
      chat,
      isMuted: isChatMuted(chat),
      isWatching,
      wantsSilence: ownProfile.get()?.notify_silent === true,
    });
    if (alert) void tellUser(alert, news);
  };
  if (isOpen) afterNews(tell);
  else tell();
}

function listenAs(userId: string): () => void {
  const cleanup = new Cleanup();
  connectUserSocket(userId);
  cleanup.add(() => sendViewing(null));
  cleanup.add(actOnEvents());
  cleanup.add(showTab());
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
