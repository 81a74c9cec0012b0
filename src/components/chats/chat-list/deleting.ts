/*
 * Removes a chat from the user's list, either by leaving it or by deleting it, after the questions
 * that fit the case. `deleteChat` is the entry: it closes the menu and the pulled row, finds the
 * chat, and hands channels and groups of others to `leave`. Both ways call the same server method,
 * mark the row busy meanwhile, and tell the page only after success.
 */
import { askConfirm } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { appLog, describeLogValue } from "@/platform/log";
import { toast } from "@/platform/toast";
import { firstApi as api } from "@/server/api";
import type { Chat } from "@/server/api/records";
import { findListed, type ListState, rowButtonId, toggleKey } from "./list-state";

/** True for channels and groups of other people: the user leaves these, everything else is deleted for good. */
export function isLeft(chat: Chat, userId: string): boolean {
  // Both ids become strings, so 7 and "7" are the same user. Without a creator the left side is
  // "", which differs from any real id: such a group is left, not deleted.
  return (chat.kind === "channel" || chat.is_group === true) && String(chat.creator ?? "") !== String(userId);
}

export function deleteLabel(chat: Chat, userId: string): string {
  if (!isLeft(chat, userId)) return translate("Удалить чат");
  return chat.kind === "channel" ? translate("Отписаться") : translate("Выйти из группы");
}

/**
 * The mark is removed even when `act` throws; otherwise the row would stay disabled. Questions are
 * asked before this, so a row isn't busy while its dialog waits.
 */
async function whileBusy(list: ListState, chatId: string, act: () => Promise<void>): Promise<void> {
  toggleKey(list.busy, chatId, true);
  try {
    await act();
  } finally {
    toggleKey(list.busy, chatId, false);
  }
}

/**
 * Asks once, since the conversation remains for the others. After a failed call it returns early,
 * and the chat stays in the list.
 */
async function leave(list: ListState, chat: Chat, title: string): Promise<void> {
  const isChannel = chat.kind === "channel";
  const question = isChannel
    ? translate("Отписаться от канала «{title}»?", { title })
    : translate("Выйти из группы «{title}»? У остальных участников переписка останется.", { title });
  if (!(await askConfirm(question, { ok: deleteLabel(chat, list.userId) }))) return;
  await whileBusy(list, chat.id, async () => {
    try {
      await api.deleteChat(chat.id);
    } catch {
      toast.error(translate("Не получилось"));
      return;
    }
    toast(isChannel ? translate("Вы отписались от канала") : translate("Вы вышли из группы"));
    list.page.onChatDeleted(chat.id);
  });
}

/**
 * Reached only for chats that `isLeft` turned down, so a channel or group here is the user's own.
 * The channel check comes first and wins if `is_group` is set too.
 */
function warning(chat: Chat): string {
  if (chat.kind === "channel") return translate("Канал удалится вместе со всеми постами и не сохранится.");
  if (chat.is_group)
    return translate("Группа удалится у всех участников вместе с перепиской и не сохранится.");
  return translate(
    "Переписка удалится у вас и у собеседника и не сохранится. Если потом снова начать чат с этим человеком, он будет пустым.",
  );
}

/** Deletes or leaves a chat after asking; a swipe has asked once already. */
export async function deleteChat(
  list: ListState,
  chatId: string,
  title: string,
  { isAsked = false }: { isAsked?: boolean } = {},
): Promise<void> {
  // Closed before the lookup, so they go away even if the chat is no longer listed or the user
  // then declines.
  list.menu.set(null);
  list.openRow.set(null);
  const chat = findListed(list, chatId);
  if (!chat || chat.kind === "wall") return;
  if (isLeft(chat, list.userId)) return leave(list, chat, title);

  const question = translate('Вы уверены, что хотите удалить чат "{title}"?', { title });
  if (!isAsked) {
    if (!(await askConfirm(question))) return;
    // the second question gives the focus back to the element that has it now: that must be the row
    document.getElementById(rowButtonId(chatId))?.focus({ preventScroll: true });
  }
  // Asked in both cases: `isAsked` skips the first question, never this one.
  if (!(await askConfirm(warning(chat), { ok: translate("Удалить навсегда") }))) return;
  await whileBusy(list, chatId, async () => {
    try {
      await api.deleteChat(chatId);
    } catch (error) {
      appLog.error(`Error deleting chat: ${describeLogValue(error)}`);
      toast.error(translate("Не удалось удалить чат"));
      return;
    }
    toast(translate("Чат удален"));
    list.page.onChatDeleted(chatId);
  });
}
