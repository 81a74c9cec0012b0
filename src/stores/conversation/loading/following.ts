import { nextPaint } from "@/platform/after-paint";
import { after, Cleanup } from "@/platform/cleanup";
import { on, type WindowEvents } from "@/platform/events";
import { mediaUrl } from "@/server/api";
import type { Message } from "@/server/api/records";
import { isAppFocused, onAppFocusChange } from "@/server/socket";
import { playSound, prepareSounds } from "@/stores/notify";
import { conversationOf } from "../conversations";
import { jobs } from "../jobs";
import { showOtherTabs } from "../tabs";
import type { Row } from "../types";
import { waits } from "../waits";
import { applyReactions, asSynced, isWhole } from "./live-changes";
import { loaderOf } from "./loader";
import { markRead } from "./marking";
import { reportLatest, watchArrivals } from "./newest";
import { keepPolling } from "./polling";
import { refreshChat } from "./record";

type ChatNews =
  | "velk:ping"
  | "velk:read"
  | "velk:reaction"
  | "velk:chatreq"
  | "velk:secret"
  | "velk:wallpaper"
  | "velk:group";

const MESSAGE_SOUND_VOLUME = 0.6;

/** Plays one sound, however many messages came together. */
function playFirstSound(rows: readonly Row[]): void {
  const url = rows.find(({ sound, silent }) => sound?.url && !silent)?.sound?.url;
  if (url && isAppFocused()) void playSound(mediaUrl(url), { volume: MESSAGE_SOUND_VOLUME });
}

/**
 * Keeps a chat current for as long as a window shows it, until undone. A window that is kept but hidden still hears
 * of new messages; only the one in front asks by itself and marks as read.
 */
export function followConversation(chatId: string, isActive: boolean): () => void {
  const conversation = conversationOf(chatId);
  const { syncNewMessages, answer } = loaderOf(chatId);
  const refresh = () => void refreshChat(conversation);

  const cleanup = new Cleanup();
  const hear = <Name extends ChatNews>(name: Name, act: (detail: WindowEvents[Name]) => void) =>
    cleanup.add(
      on(name, (detail) => {
        if (!detail.chat_id || String(detail.chat_id) === chatId) act(detail);
      }),
    );
  cleanup.add(conversation.hold());
  cleanup.add(reportLatest(conversation, isActive));
  cleanup.add(showOtherTabs(conversation));
  const show = (message: Message) => {
    if (!isWhole(message) || !conversation.list.get()) return;
    conversation.take({ from: "live", messages: [asSynced(message)] });
  };
  let confirmedAt = Number.NEGATIVE_INFINITY;
  let stopWaiting: (() => void) | null = null;
  cleanup.add(() => stopWaiting?.());
  /** Asks for what frames leave out; one sync for all messages that come closely together. */
  const confirm = () => {
    const wait = confirmedAt + waits.confirm - Date.now();
    if (wait > 0) {
      stopWaiting ??= after(wait, () => {
        stopWaiting = null;
        confirm();
      });
      return;
    }
    confirmedAt = Date.now();
    void syncNewMessages();
  };
  hear("velk:ping", ({ message }) => {
    // An own message stands there already: its copy is painted before the server's record changes it. What frames leave
    // out comes with the answer to its request.
    if (message?.client_id && jobs.has(message.client_id)) {
      void nextPaint().then(() => show(message));
      return;
    }
    // others' show at once, and a sync brings the rest
    if (message) show(message);
    if (message && conversation.keyOf(message.id)) confirm();
    else void syncNewMessages();
    // an event without a message tells of another change, such as what is pinned
    if (isActive && !message) refresh();
  });
  hear("velk:read", conversation.read);
  hear("velk:reaction", (update) => applyReactions(conversation, update));
  for (const name of ["velk:chatreq", "velk:secret", "velk:wallpaper", "velk:group"] as const) {
    hear(name, refresh);
  }
  if (isActive) {
    cleanup.add(markRead(conversation));
    cleanup.add(watchArrivals(chatId, playFirstSound));
    cleanup.add(prepareSounds());
    cleanup.add(keepPolling(syncNewMessages, answer()));
    // of a phone that slept the socket may look open, and bring nothing
    cleanup.add(onAppFocusChange(() => isAppFocused() && confirm()));
    cleanup.add(after(0, () => void refreshChat(conversation)));
  }
  return () => cleanup.run();
}
