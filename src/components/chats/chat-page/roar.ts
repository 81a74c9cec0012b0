import { every } from "@/platform/cleanup";
import { getUserSocket } from "@/server/socket";
import { openChat } from "@/stores/chats";

const REPEAT_MS = 400;

const send = (chatId: string, on: boolean) => getUserSocket()?.send({ type: "rov", chat: chatId, on });

let roaring: { chatId: string; stopRepeat: () => void } | null = null;

/** The other phone shakes until it is told to stop, so whoever ends the roar must find the chat it went to. */
function stopRoaring(): void {
  if (!roaring) return;
  const { chatId, stopRepeat } = roaring;
  roaring = null;
  stopRepeat();
  send(chatId, false);
}

export function roarAt(chatId: string, on: boolean): void {
  stopRoaring();
  if (!on) return;
  send(chatId, true);
  roaring = { chatId, stopRepeat: every(REPEAT_MS, () => send(chatId, true)) };
}

/** Ends the own roar with its chat, whether or not its button is still there; until undone, which ends it too. */
export function endRoarWithChat(): () => void {
  const stopFollowing = openChat.subscribe(() => {
    if (openChat.get()?.id !== roaring?.chatId) stopRoaring();
  });
  return () => {
    stopFollowing();
    stopRoaring();
  };
}
