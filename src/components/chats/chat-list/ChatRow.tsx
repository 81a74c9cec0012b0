/*
 * Draws one chat's row and wires up its actions. The listed chat may first be overlaid with a
 * message that still waits to go out; title, preview, time and marks are then all worked out from
 * that result. Each row subscribes to its own small part of the shared stores, so a change to one
 * chat needn't redraw the others. Opening, pinning, deleting and the menu go through the list
 * state from context, and the row frame decides when they are called.
 */
import {
  BellOff,
  Check,
  CheckCheck,
  Clock,
  Lock,
  Megaphone,
  PawPrint,
  Pin,
  PinOff,
  Trash2,
} from "lucide-react";
import { memo, useEffect, useLayoutEffect, useState } from "react";
import { IconButton, Spinner } from "@/components/kit";
import { after } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { activityText, useChatActivity } from "@/stores/activity";
import { useIsBlocked } from "@/stores/blocked";
import { isChatMuted, openChat, pressedChat, toTimestamp, waitingMessages } from "@/stores/chats";
import { ChatPicture } from "./ChatPicture";
import { CustomEmojiText } from "./CustomEmojiText";
import { deleteChat } from "./deleting";
import type { RowSide } from "./gestures";
import { rowButtonId, useList } from "./list-state";
import { CountBadge, capCount, Mark } from "./marks";
import { pinnedAt, togglePin } from "./pinning";
import { type Preview, previewOf } from "./preview";
import { RowFrame } from "./RowFrame";
import { secretTextKey } from "./secret-texts";
import { activityTime } from "./time";
import { chatTitle } from "./title";

/**
 * Both arrays stand outside the component so that the frame gets the same one at each render.
 */
const BOTH_SIDES: readonly RowSide[] = ["left", "right"];
const NO_SIDES: readonly RowSide[] = [];

/** Nothing tells that a time of silence is over: the row looks at the clock itself. */
function useMuteEnd(mutedUntil: string | null | undefined): void {
  // The number itself is never read. Changing it redraws the row, which then asks isChatMuted
  // again.
  const [, redraw] = useState(0);
  useEffect(() => {
    // Without a date the parse gives NaN, and with a past one the rest is negative: neither is
    // above 0, so no timer starts. A mute that ends in ten minutes gives 600000 ms. The timer is
    // dropped when the date changes or the row goes.
    const rest = Date.parse(mutedUntil ?? "") - Date.now();
    return rest > 0 ? after(rest, () => redraw((times) => times + 1)) : undefined;
  }, [mutedUntil]);
}

/** A row that had the focus when it was scrolled away has it again when it comes back. */
function useKeptFocus(chatId: string): void {
  const list = useList();
  useLayoutEffect(() => {
    if (list.focusLostBy === chatId) {
      // Cleared even if the focus isn't given back below, so that the row can't take it at some
      // later return.
      list.focusLostBy = null;
      // whoever went on elsewhere stays there
      if (document.activeElement === document.body)
        document.getElementById(rowButtonId(chatId))?.focus({ preventScroll: true });
    }
    return () => {
      // This must be the cleanup of a layout effect: it runs while the button is still in the
      // document. A passive effect would come after the removal and find the focus on the body.
      if (document.activeElement?.id === rowButtonId(chatId)) list.focusLostBy = chatId;
    };
  }, [list, chatId]);
}

/** The chat with an own message in front that still waits to go out, unless somebody has written since. */
function useWaitingMessage(chat: Chat): { chat: Chat; isWaiting: boolean } {
  const waiting = useStore(waitingMessages, (all) => all.get(chat.id));
  // Equal times count as overtaken: if both stand at 10:00, the listed chat is shown as it is.
  if (!waiting || toTimestamp(waiting.created_at) <= toTimestamp(chat.last_message_at)) {
    return { chat, isWaiting: false };
  }
  // A copy, so the listed record stays untouched. The waiting message takes the place of the last
  // one for preview, sender and time alike.
  return { chat: { ...chat, last_message: waiting, last_message_at: waiting.created_at }, isWaiting: true };
}

/**
 * Whatever isn't an activity, draft or note is a message. The prefix for own messages is drawn
 * apart from the text because the emoji offsets count from the start of the text alone.
 */
function PreviewText({ preview }: { preview: Preview }) {
  const t = useT();
  if (preview.kind === "activity") return <span className="font-medium text-primary">{preview.text}</span>;
  if (preview.kind === "draft") {
    return (
      <>
        <span className="font-medium text-destructive">{t("Черновик:")}</span> {preview.text}
      </>
    );
  }
  if (preview.kind === "note") return preview.text;
  return (
    <>
      {preview.isOwn && t("Вы: ")}
      <CustomEmojiText text={preview.text} emoji={preview.emoji} />
    </>
  );
}

interface ChatRowProps {
  chat: Chat;
  /** The list's edit mode: buttons in place of the time. */
  isEditing: boolean;
  hasPet: boolean;
  /** The date: at midnight "today" becomes "yesterday". */
  today: string;
}

/**
 * The today prop isn't read in here. It is there for memo: a new date makes the props differ, the
 * row is drawn again and activityTime gives a fresh label.
 */
export const ChatRow = memo(function ChatRow({ chat: listed, isEditing, hasPet }: ChatRowProps) {
  const t = useT();
  const list = useList();
  const { chat, isWaiting } = useWaitingMessage(listed);
  const { id } = chat;
  const { userId } = list;
  // Selecting a boolean means that opening another chat concerns two rows, the one left and the
  // one chosen.
  const isSelected = useStore(openChat, (open) => open?.id === id);
  const isPinned = useStore(list.pins, (pins) => Boolean(pinnedAt(chat, pins)));
  const isBusy = useStore(list.busy, (busy) => busy.has(id));
  const isLoading = useStore(list.members.known, ({ loading }) => loading.has(id));
  // The value is dropped on purpose: the subscription redraws the row when this chat's members
  // change, and list.members.of below then reads them.
  useStore(list.members.known, ({ byChat }) => byChat.get(id));
  const draft = useStore(list.drafts, (drafts) => drafts[id] ?? "");
  const secretText = useStore(list.secretTexts, (texts) => texts.get(secretTextKey(chat)));
  const activity = useChatActivity(id);
  const isBlocked = useIsBlocked(chat.last_message?.sender_id);
  useMuteEnd(chat.muted_until);
  useKeptFocus(id);

  // Must come after the subscription above, in the sense that the title and picture are only as
  // fresh as the last redraw.
  const members = list.members.of(chat);
  const title = chatTitle(chat, members, userId);
  const isMuted = isChatMuted(chat);
  const isOwnLast = chat.last_message?.sender_id === userId;
  // An empty list of activities becomes null, so no activity text is built when nobody is doing
  // anything.
  const preview = previewOf({
    chat,
    userId,
    isSelected,
    isLoading,
    activity: activity.length > 0 ? activityText(activity, chat.is_group === true) : null,
    draft,
    isBlocked,
    secretText,
  });
  const isWall = chat.kind === "wall";
  const unread = chat.unread_count ?? 0;
  const pinLabel = isPinned ? t("Открепить") : t("Закрепить");
  const open = () => {
    // beside the list it stands there already
    if (list.isNarrow || openChat.get()?.id !== id) list.page.onSelectChat(id, title, chat.kind);
  };

  // A wall has no slide actions, no menu and no edit buttons, so it can be neither pinned nor
  // deleted from here. On narrow screens a press only marks the chat and onOpen does the opening;
  // on wide ones the press opens it, and a later onOpen skips a chat that is open already. A busy
  // row shows the spinner in place of the time, also in edit mode. Beside the time, a waiting
  // message has a clock, an own read one two checks, an own unread one a single check.
  return (
    <RowFrame
      id={id}
      className="h-(--row)"
      sides={isWall ? NO_SIDES : BOTH_SIDES}
      canSlide={() => list.isNarrow}
      actionAt={(side) =>
        side === "left"
          ? {
              label: t("Удалить чат"),
              text: t("Удалить"),
              icon: <Trash2 size={20} />,
              isDanger: true,
              // The slide action passes isAsked; the delete button of the edit mode calls
              // deleteChat without it.
              onClick: () => void deleteChat(list, id, title, { isAsked: true }),
            }
          : {
              label: isPinned ? t("Открепить чат") : t("Закрепить чат"),
              text: pinLabel,
              icon: isPinned ? <PinOff size={20} /> : <Pin size={20} />,
              isDanger: false,
              onClick: () => void togglePin(list, id),
            }
      }
      onMenu={isWall ? undefined : (call) => list.menu.set({ kind: "chat", chatId: id, title, ...call })}
      onPress={() => (list.isNarrow ? pressedChat.set(id) : open())}
      onOpen={open}
      isSelected={isSelected}
      isBusy={isBusy}
      aside={
        isEditing &&
        !isWall && (
          <span className="flex shrink-0 items-center">
            <IconButton
              label={pinLabel}
              aria-pressed={isPinned}
              disabled={isBusy}
              onClick={() => void togglePin(list, id)}
            >
              <Pin size={20} className={isPinned ? "fill-current" : undefined} />
            </IconButton>
            <IconButton
              label={t("Удалить чат")}
              disabled={isBusy}
              onClick={() => void deleteChat(list, id, title)}
              className="text-destructive"
            >
              <Trash2 size={20} />
            </IconButton>
          </span>
        )
      }
    >
      <ChatPicture chat={chat} members={members} userId={userId} />
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-1">
          {isPinned && (
            <Mark label={t("Закреплён")}>
              <Pin size={13} className="fill-current" />
            </Mark>
          )}
          {chat.kind === "channel" && (
            <Mark label={t("Канал")}>
              <Megaphone size={14} />
            </Mark>
          )}
          {chat.kind === "secret" && (
            <Mark label={t("Секретный чат")}>
              <Lock size={13} />
            </Mark>
          )}
          <span className="truncate font-semibold">{title}</span>
          {isMuted && (
            <Mark label={t("Без уведомлений")}>
              <BellOff size={13} />
            </Mark>
          )}
          {hasPet && (
            <Mark label={t("Здесь питомец")}>
              <PawPrint size={13} />
            </Mark>
          )}
          {isBusy ? (
            <Spinner className="ml-auto size-4" />
          ) : (
            !isEditing && (
              <time className="figures ml-auto flex shrink-0 items-center gap-1 pl-2 text-small text-muted-foreground">
                {isWaiting ? (
                  <Clock size={14} role="img" aria-label={t("Отправляется")} />
                ) : (
                  isOwnLast &&
                  (chat.last_message?.read ? (
                    <CheckCheck size={16} className="text-primary" />
                  ) : (
                    <Check size={16} />
                  ))
                )}
                {activityTime(chat)}
              </time>
            )
          )}
        </span>
        <span className="flex items-start gap-2">
          <span className="line-clamp-2 min-w-0 flex-1 text-muted-foreground wide:block wide:truncate">
            <PreviewText preview={preview} />
          </span>
          {chat.unread_mention && (
            <span
              role="img"
              aria-label={t("Вас упомянули")}
              title={t("Вас упомянули или ответили вам")}
              className="grid size-5 shrink-0 place-items-center rounded-pill bg-primary text-tiny font-semibold text-primary-foreground"
            >
              @
            </span>
          )}
          {unread > 0 && <CountBadge count={capCount(unread)} isQuiet={isMuted} />}
        </span>
      </span>
    </RowFrame>
  );
});
