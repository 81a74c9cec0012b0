/*
 * Draws the lines above a message's own words: whom it was forwarded from, the bot it came
 * through, and the message it answers. The first two share `HeaderLine`; the answer is a button of
 * its own that follows the quoted message in the conversation's stores, so its text changes with
 * that message. Presses go to the actions of `RowContext`.
 */
import { Bot, CornerUpRight, Quote } from "lucide-react";
import { type ReactNode, use } from "react";
import { classes } from "@/components/kit";
import { plural, translate } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { useIsBlocked } from "@/stores/blocked";
import { findChat, localisePreview } from "@/stores/chats";
import { authorOf, conversationOf, lastMessageText, type Row } from "@/stores/conversation";
import { originOf, type RowContent, shownOf } from "./content";
import { RowContext } from "./context";

interface HeaderLineProps {
  icon: ReactNode;
  onPress?: () => void;
  children: ReactNode;
}

/**
 * Becomes a button, with its text underlined, only when there is something to open; otherwise it
 * is a plain paragraph that can't take the focus.
 */
function HeaderLine({ icon, onPress, children }: HeaderLineProps) {
  const inner = (
    <>
      {icon}
      <span className={classes("truncate", onPress && "underline decoration-current/40 underline-offset-2")}>
        {children}
      </span>
    </>
  );
  const look = "msg-note flex max-w-full items-center gap-1.5 text-left text-small opacity-90";
  if (!onPress) return <p className={look}>{inner}</p>;
  return (
    <button type="button" onClick={onPress} className={classes("touch-area", look)}>
      {inner}
    </button>
  );
}

/**
 * The `count` matters only for a mixed album, where no single name would be true for all its
 * messages. Otherwise the first message speaks for the whole row.
 */
function forwardedText({ message, album }: RowContent, count: number): string {
  if (album?.isMixed) {
    return plural(count, "Переслано {n} сообщение", "Переслано {n} сообщения", "Переслано {n} сообщений");
  }
  const { forwarded_from, forwarded_chat, forwarded_title } = message;
  if (!forwarded_chat) return translate("Переслано от {name}", { name: originOf(message) });
  // The chat's present name wins over the title stored with the message, and a general word stands
  // in when both are missing or empty.
  const name = forwarded_chat.name || forwarded_title || translate("Канал");
  const from = translate("Переслано из «{name}»", { name });
  // With a known person as well, the line names both, as in "Переслано из «News» · anna".
  return forwarded_from ? `${from} · ${forwarded_from.username}` : from;
}

/** Whose words these are, when they aren't the sender's own. */
export function ForwardHeader({ content, count }: { content: RowContent; count: number }) {
  const { actions } = use(RowContext);
  const { message, album } = content;
  // A message with nothing but a `forwarded_title` shows that name but can't be pressed, as there
  // is no person or chat to open.
  const hasOrigin = !album?.isMixed && Boolean(message.forwarded_from || message.forwarded_chat);
  return (
    <HeaderLine
      icon={<CornerUpRight size={14} className="shrink-0" />}
      onPress={hasOrigin ? () => actions.openOrigin(message._key) : undefined}
    >
      {forwardedText(content, count)}
    </HeaderLine>
  );
}

export function ViaBotHeader({ bot }: { bot: NonNullable<Row["via_bot"]> }) {
  const { actions } = use(RowContext);
  return (
    <HeaderLine icon={<Bot size={14} className="shrink-0" />} onPress={() => actions.openProfile(bot.id)}>
      {translate("через @{name}", { name: bot.username })}
    </HeaderLine>
  );
}

interface AnsweredProps {
  chatId: string;
  target: NonNullable<Row["reply_to"]>;
}

/** What the message answers; a tap leads there. */
export function Answered({ chatId, target }: AnsweredProps) {
  const { actions, kind } = use(RowContext);
  const conversation = conversationOf(chatId);
  // The target is known by its id while rows are held by key, hence the two steps. An id without a
  // key is looked up as an empty string.
  const row = useStore(conversation.list, (held) => held?.byKey.get(conversation.keyOf(target.id) ?? ""));
  // a message that isn't loaded says only its author's name
  const named = useStore(conversation.record, (record) =>
    (record ?? findChat(chatId))?.participants?.find(({ username }) => username === target.sender_username),
  );
  // The loaded row tells its author directly. Without it, the author is sought among the
  // participants by username; if that finds nobody, there is no id to check against the blocked
  // ones. A hidden message loses its quote as well as its preview.
  const isHidden = useIsBlocked(row ? authorOf(row) : named?.id);
  return (
    <button
      type="button"
      title={translate("К цитируемому сообщению")}
      onClick={(event) => {
        // The press is meant for the quoted message, so it must not also reach click handlers of
        // the row around it.
        event.stopPropagation();
        actions.jumpTo(target.id);
      }}
      className="msg-note press my-1 block w-full min-w-32 rounded-bubble-tail border-l-3 border-current tint-10 px-2 py-1 text-left text-small"
    >
      <span className="block truncate font-semibold">{target.sender_username}</span>
      {target.quote && !isHidden ? (
        <span className="flex items-start gap-1">
          <Quote size={12} className="mt-0.5 shrink-0" />
          <span className="line-clamp-3 whitespace-pre-line">{target.quote}</span>
        </span>
      ) : (
        <span className="block truncate">
          {isHidden ? translate("Сообщение скрыто") : previewOf(target, row, kind === "secret")}
        </span>
      )}
    </button>
  );
}

/** The message as it reads now, if it is loaded: the preview may be outdated, and is empty in secret chats. */
function previewOf(target: AnsweredProps["target"], row: Row | undefined, isSecret: boolean): string {
  // The quoted row may be sealed, so its text is read from the shown form and not from the raw
  // record.
  const message = row && shownOf(row);
  // In a secret chat `target.preview` is never used: a row that isn't loaded, or has no text to
  // show, gives the general word.
  if (isSecret) return message?.content ? lastMessageText(message) : translate("Сообщение");
  // without a sender's name it was deleted, though its row may still be on its way out
  return message && target.sender_username ? lastMessageText(message) : localisePreview(target.preview);
}
