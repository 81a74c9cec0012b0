import { raise, type WindowEvents } from "@/platform/events";
import { isPhoneApp } from "@/platform/host";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { WallBan } from "@/server/api/records";
import { readCache } from "@/server/cache";
import {
  connectUserSocket,
  isAppFocused,
  type SocketMessage,
  sendViewing,
  subscribeSocket,
} from "@/server/socket";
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
  removeChat,
} from "@/stores/chats";
import { playSound, showLocalNotification, startRov, stopRov } from "@/stores/notify";
import { petsEnabled } from "@/stores/pets";
import { withPresence, withReadMark } from "./list-changes";
import { type Alert, alertFor, burstOf, type NewMessage, readNewMessage } from "./new-message";
import { isOursToTell, showWatchedChat } from "./tabs";
import { type PetEvent, petText, removedChatText, vibeText } from "./toasts";

const NOTIFICATION_VOLUME = 0.6;

/** What the router needs of the page that shows the chats. */
export interface LivePage {
  /** Somebody clicked a notification. */
  openChat: (chat: OpenChat) => void;
  /** The open chat is gone. */
  closeChat: () => void;
}

type EventFields = Record<string, unknown>;
type Detail<Name extends keyof WindowEvents> = WindowEvents[Name];

/** What happens for each kind of event; the names are the server's. */
const effects: Record<string, (data: EventFields, ownId: string, page: LivePage) => void> = {
  reaction: (data) =>
    raise("velk:reaction", { ...data, at: Date.now() } as unknown as Detail<"velk:reaction">),
  chat_request: (data) => {
    void refreshChats();
    raise("velk:chatreq", data as unknown as Detail<"velk:chatreq">);
  },
  chat_removed: ({ chat_id, by, reason }, ownId, page) => {
    const chatId = String(chat_id);
    const wasOpen = openChat.get()?.id === chatId;
    removeChat(chatId);
    if (wasOpen) {
      page.closeChat();
      if (String(by) !== ownId) toast(removedChatText(reason));
    }
    void refreshChats();
  },
  group_updated: (data) => {
    void refreshChats();
    raise("velk:group", data as unknown as Detail<"velk:group">);
  },
  secret_chat: (data) => {
    void refreshChats();
    raise("velk:secret", data as unknown as Detail<"velk:secret">);
  },
  wallpaper: (data) => raise("velk:wallpaper", data as unknown as Detail<"velk:wallpaper">),
  inline_results: (data) => raise("velk:inline", data as unknown as Detail<"velk:inline">),
  read: (data) => {
    const receipt = data as unknown as Detail<"velk:read">;
    patchChats((chat) => withReadMark(chat, receipt));
    raise("velk:read", receipt);
  },
  presence: ({ profile_id, online }) =>
    patchChats((chat) => withPresence(chat, String(profile_id), Boolean(online))),
  wall_ban: (data) => {
    const ban = (data.ban as WallBan | null | undefined) ?? null;
    patchWall({ ban });
    raise("velk:wall-ban", ban);
    const text = ban
      ? translate("Вам запретили писать на Стену")
      : translate("Вам снова можно писать на Стену");
    toast(text, { id: "wall-ban" });
  },
  vibe: ({ from, vibe }) => {
    const score = Number(vibe);
    toast.success(vibeText(from as { username?: string } | null), {
      id: "vibe",
      description: translate("Вайбометр: {n}", { n: score }),
    });
    patchOwnProfile({ vibe: score });
  },
  pet: (data, ownId) => {
    const text = petsEnabled() && petText(data as PetEvent, ownId);
    if (text) toast(text, { id: "pet" });
  },
  rov: ({ on, from_username }) => {
    if (on) startRov(typeof from_username === "string" ? from_username : undefined);
    else stopRov();
  },
  chat_changed: () => void refreshChats(),
};

/** Shows and sounds the alert, unless another tab does. */
async function tellUser(
  alert: Alert,
  { message, chatId, chatKind }: NewMessage,
  page: LivePage,
): Promise<void> {
  if (!message || !(await isOursToTell(message.id, chatId))) return;
  const { sound, ...notification } = alert;
  showLocalNotification({
    ...notification,
    ...(chatId && { tag: chatId }),
    onClick() {
      if (chatId) page.openChat({ id: chatId, kind: chatKind ?? chatKindOf(chatId), title: alert.title });
    },
  });
  // phones get a push message, which brings its own sound
  if (sound && !isPhoneApp()) void playSound(sound, { volume: NOTIFICATION_VOLUME });
}

function onNewMessage(frame: SocketMessage, ownId: string, page: LivePage): void {
  void refreshChats();
  const news = readNewMessage(frame);
  const { chatId, message } = news;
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
  if (alert) void tellUser(alert, news, page);
}

function onFrame(frame: SocketMessage, ownId: string, page: LivePage): void {
  const data = (frame.data ?? {}) as EventFields;
  const kind = String(data.type);
  if (Object.hasOwn(effects, kind)) effects[kind]?.(data, ownId, page);
  else if (kind === "new_message" || frame.type === "new_message") onNewMessage(frame, ownId, page);
}

function listenAs(userId: string, page: LivePage): () => void {
  connectUserSocket(userId);
  const unsubscribe = subscribeSocket((frame) => onFrame(frame, userId, page));
  const stopShowing = showWatchedChat();
  return () => {
    stopShowing();
    unsubscribe();
    sendViewing(null);
  };
}

/**
 * Turns what the server tells into changes of the list, window events, toasts, notifications and sounds, from the
 * moment the own profile is known until the returned stop.
 */
export function routeSocketEvents(page: LivePage): () => void {
  let userId: string | undefined;
  let stop = () => {};
  const follow = () => {
    const nextId = ownProfile.get()?.id;
    if (nextId === userId) return;
    userId = nextId;
    stop();
    stop = nextId ? listenAs(nextId, page) : () => {};
  };
  const unsubscribe = ownProfile.subscribe(follow);
  follow();
  return () => {
    unsubscribe();
    stop();
  };
}
