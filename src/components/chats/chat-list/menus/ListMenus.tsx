/*
 * Chooses and draws the open menu of the chat list. A chat's menu takes its entries from
 * chatMenuItems and stands either at the pointer or, when the menu state holds an anchor, with the
 * lifted row and a look into the chat. A section's menu has a single entry, which hides the
 * section. When the menu goes away, the focus returns to the button of the row it belongs to.
 */
import { EyeOff } from "lucide-react";
import { useEffect, useEffectEvent } from "react";
import { PointerMenu } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { type ListState, type OpenMenu, rowButtonId, useList } from "../list-state";
import { hideLabel, hideSection } from "../sections";
import { isGroupLike } from "../title";
import { ChatPeek } from "./ChatPeek";
import { chatMenuItems } from "./chatMenu";
import { LongPressMenu } from "./LongPressMenu";

interface ChatMenuProps {
  list: ListState;
  onClose: () => void;
  menu: Extract<OpenMenu, { kind: "chat" }>;
  chat: Chat | undefined;
}

function ChatMenu({ list, menu, chat, onClose }: ChatMenuProps) {
  // Only the subscription matters here, not the value: chatMenuItems reads the pins itself, and
  // without a new drawing the entry would keep its old wording.
  useStore(list.pins);
  const items = chat ? chatMenuItems(list, chat, menu.title) : [];
  const isEmpty = items.length === 0;
  // Calls the latest onClose, while the effect below depends on isEmpty alone and doesn't run
  // again for each new handler.
  const closeEmpty = useEffectEvent(onClose);
  // the chat was deleted while its menu was open
  useEffect(() => {
    if (isEmpty) closeEmpty();
  }, [isEmpty]);
  if (!chat || isEmpty) return null;
  if (!menu.anchor) return <PointerMenu {...menu} items={items} onClose={onClose} />;

  // The peek needs the user's id to tell own messages from others'. Without one, or for a channel,
  // the row is lifted alone.
  const hasPeek = chat.kind !== "channel" && Boolean(list.userId);
  return (
    <LongPressMenu
      anchor={menu.anchor}
      items={items}
      onClose={onClose}
      peek={hasPeek && <ChatPeek chatId={chat.id} myId={list.userId} group={isGroupLike(chat)} />}
      onOpen={() => {
        onClose();
        list.page.onSelectChat(chat.id, menu.title, chat.kind);
      }}
    />
  );
}

interface SectionMenuProps {
  list: ListState;
  menu: Extract<OpenMenu, { kind: "section" }>;
  onClose: () => void;
}

function SectionMenu({ list, menu, onClose }: SectionMenuProps) {
  useT();
  const hide = {
    label: hideLabel(menu.section),
    icon: <EyeOff size={20} />,
    onClick: () => void hideSection(list, menu.section),
  };
  const needed = { width: 208, height: 60 };
  return <PointerMenu {...menu} items={[hide]} needed={needed} onClose={onClose} />;
}

interface ListMenusProps {
  menu: OpenMenu;
  chats: readonly Chat[];
  onClose: () => void;
}

/** The menu that a row or a section has opened. */
export default function ListMenus({ menu, chats, onClose }: ListMenusProps) {
  const list = useList();
  // A section's kind serves as its row's id, so the button of the wall section is looked up as
  // chat-row-wall.
  const rowId = menu.kind === "chat" ? menu.chatId : menu.section;

  // looked up by id: the row's element may have been replaced meanwhile
  useEffect(() => () => document.getElementById(rowButtonId(rowId))?.focus({ preventScroll: true }), [rowId]);

  return menu.kind === "chat" ? (
    <ChatMenu list={list} menu={menu} chat={chats.find(({ id }) => id === menu.chatId)} onClose={onClose} />
  ) : (
    <SectionMenu list={list} menu={menu} onClose={onClose} />
  );
}
