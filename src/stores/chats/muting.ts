/*
 * Decides whether a chat is muted now, words that for the user, and has the server change it.
 * Nothing here clears a span that has ended: `isChatMuted` compares its end with the clock at each
 * call, and the label relies on that check.
 */
import { raise } from "@/platform/events";
import { translate } from "@/platform/i18n";
import { toast, toastFailure } from "@/platform/toast";
import { firstApi as api } from "@/server/api";
import type { MuteSpan, MuteState } from "@/server/api/records";
import { acceptChange } from "./refreshing";

type Mutable = Partial<MuteState> | null | undefined;

/** What the menus offer; the labels are translated where they are shown. "off" ends it. */
export const MUTE_SPANS: ReadonlyArray<{ span: MuteSpan; label: string }> = [
  { span: "1h", label: "На 1 час" },
  { span: "4h", label: "На 4 часа" },
  { span: "8h", label: "На 8 часов" },
  { span: "forever", label: "Навсегда" },
];

export function isChatMuted(chat: Mutable): boolean {
  if (!chat?.muted) return false;
  // An end that can't be parsed gives NaN, and the chat then counts as not muted.
  return !chat.muted_until || Date.parse(chat.muted_until) > Date.now();
}

export function muteStatusLabel(chat: Mutable): string {
  if (!isChatMuted(chat)) return translate("Уведомления включены");
  if (!chat?.muted_until) return translate("Без уведомлений");
  const until = new Date(chat.muted_until);
  const time = until.toLocaleTimeString([], { hour: "2-digit", minute: "2-digit" });
  const isToday = until.toDateString() === new Date().toDateString();
  // Any other day reads as tomorrow, which fits `MUTE_SPANS`: the longest span with an end is 8
  // hours.
  return isToday
    ? translate("Без уведомлений до {time}", { time })
    : translate("Без уведомлений до завтра, {time}", { time });
}

/** Changes a chat's notifications, tells everybody and shows the outcome; null when the server refused. */
export async function applyChatMute(chatId: string, span: MuteSpan): Promise<MuteState | null> {
  let state: MuteState;
  try {
    state = await api.muteChat(chatId, span);
  } catch (error) {
    toastFailure(error, "Не получилось");
    return null;
  }
  // An end left out becomes null, so list and listeners get an explicit value.
  const { muted, muted_until = null } = state;
  acceptChange(chatId, { muted, muted_until });
  raise("velk:chat-muted", { chatId, muted, muted_until });
  toast(muteStatusLabel(state));
  return state;
}
