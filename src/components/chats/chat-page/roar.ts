import { every } from "@/platform/cleanup";
import { getUserSocket } from "@/server/socket";
import { openChat } from "@/stores/chats";

const REPEAT_MS = 400;

const send = (chatId: string, on: boolean) => getUserSocket()?.send({ type: "rov", chat: chatId, on });

let roaring: { chatId: string; stopRepeat: () => void } | null = null;

/** The other phone shakes until it is told to stop: the stop must go to the same chat, whichever is open now. */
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

/** Ends the shaking when its chat is left, and when undone. */
export function endRoarWithChat(): () => void {
  const stopFollowing = openChat.subscribe(() => {
    if (openChat.get()?.id !== roaring?.chatId) stopRoaring();
  });
  return () => {
    stopFollowing();
    stopRoaring();
  };
}
