/*
 * Builds the entries of a chat's menu as plain data, with words and icons that follow the chat's
 * present state. The pins are read once per call and not subscribed to, so whoever draws the menu
 * has to call again after a change. Pinning and muting first clear the menu state and then do
 * their work.
 */
import { Bell, BellOff, LogOut, Pin, PinOff, Trash2 } from "lucide-react";
import type { LongPressMenuItem } from "@/components/kit";
import { translate } from "@/platform/i18n";
import type { Chat, MuteSpan } from "@/server/api/records";
import { applyChatMute, isChatMuted, MUTE_SPANS, muteStatusLabel } from "@/stores/chats";
import { deleteChat, deleteLabel, isLeft } from "../deleting";
import type { ListState } from "../list-state";
import { pinnedAt, togglePin } from "../pinning";

async function mute(list: ListState, chatId: string, span: MuteSpan): Promise<void> {
  list.menu.set(null);
  // The page is asked to refresh only after a truthy result, and only if it has given a handler.
  if (await applyChatMute(chatId, span)) await list.page.onRefresh?.();
}

function notificationItem(list: ListState, chat: Chat): LongPressMenuItem {
  // A muted chat is switched back with one tap; otherwise the entry opens a submenu with the spans
  // to choose from.
  if (isChatMuted(chat)) {
    return {
      label: translate("Включить уведомления"),
      hint: muteStatusLabel(chat),
      icon: <Bell size={20} />,
      onClick: () => void mute(list, chat.id, "off"),
    };
  }
  return {
    label: translate("Выключить уведомления"),
    icon: <BellOff size={20} />,
    sub: MUTE_SPANS.map(({ span, label }) => ({
      label: translate(label),
      onClick: () => void mute(list, chat.id, span),
    })),
  };
}

/** What one can do to a chat's row; nothing to the Wall's, which is everybody's. */
export function chatMenuItems(list: ListState, chat: Chat, title: string): LongPressMenuItem[] {
  // The empty list also makes ChatMenu draw nothing and close itself.
  if (chat.kind === "wall") return [];
  const isPinned = Boolean(pinnedAt(chat, list.pins.get()));
  // The saved chat gets two entries, as it has none for notifications; other chats get three.
  return [
    {
      label: isPinned ? translate("Открепить") : translate("Закрепить"),
      icon: isPinned ? <PinOff size={20} /> : <Pin size={20} />,
      onClick: () => {
        list.menu.set(null);
        void togglePin(list, chat.id);
      },
    },
    ...(chat.kind === "saved" ? [] : [notificationItem(list, chat)]),
    {
      label: deleteLabel(chat, list.userId),
      icon: isLeft(chat, list.userId) ? <LogOut size={20} /> : <Trash2 size={20} />,
      danger: true,
      onClick: () => void deleteChat(list, chat.id, title),
    },
  ];
}
