import { every } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { getUserSocket } from "@/server/socket";
import { openChat } from "@/stores/chats";
import { onRovChange, stopRov } from "@/stores/notify";

const REPEAT_MS = 400;
const TOAST_MS = 60_000;
const TOAST_ID = "rov";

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

/** Shows who roars at the user, and ends the own roar with its chat, whether or not its button is still there. */
export function watchRoars(): () => void {
  const stopFollowing = openChat.subscribe(() => {
    if (openChat.get()?.id !== roaring?.chatId) stopRoaring();
  });
  onRovChange((on, name) => {
    if (!on) {
      toast.dismiss(TOAST_ID);
      return;
    }
    const text = name ? translate("{name} ревёт", { name }) : translate("Собеседник ревёт");
    toast(text, { id: TOAST_ID, duration: TOAST_MS });
  });
  return () => {
    stopFollowing();
    stopRoaring();
    stopRov();
    onRovChange(null);
  };
}
