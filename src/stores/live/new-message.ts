import { translate } from "@/platform/i18n";
import { mediaUrl } from "@/server/api";
import type { Chat, Message, MessageBurst } from "@/server/api/records";
import { actionSentence } from "@/stores/actions";
import { lineOf, wordForContent } from "@/stores/chats";
import type { NewMessage } from "./frames";

export const RECEIVE_SOUND = "/sounds/receive.mp3";
const MAX_BODY_LENGTH = 150;

/** The effect that somebody else's message plays over the whole chat, if it brings one. */
export function burstOf({ message, chatId, senderId }: NewMessage, ownId: string): MessageBurst | null {
  if (!message?.effect || !senderId || senderId === ownId) return null;
  const { id, effect, sticker, content, entities } = message;
  if (!sticker?.file_url && !content) return null;
  return { chat_id: chatId ?? "", id, effect, sticker, content, entities };
}

/** The message in a notification, which others may read too: it says neither what a spoiler hides nor that a chat is secret. */
function bodyOf(message: Message, ownId: string): string {
  const text = actionSentence(message, ownId)?.text ?? lineOf(message).trim();
  if (text) return text;
  return translate((!message.cipher && wordForContent(message)) || "Новое сообщение");
}

export interface Listener {
  ownId: string;
  /** The list's entry for the chat, which may not be there yet. */
  chat: Chat | undefined;
  isMuted: boolean;
  /** The chat is on screen and somebody looks at it. */
  isWatching: boolean;
  /** The user wants notifications without sound. */
  wantsSilence: boolean;
}

/** How the user hears of a message. */
export interface Alert {
  title: string;
  body: string;
  avatar?: string;
  silent: boolean;
  /** The address of the sound to play, or null for none. */
  sound: string | null;
}

function soundOf(message: Message, chat: Chat | undefined, isSilent: boolean): string | null {
  if (message.silent) return null;
  // a sound sent with the message is part of it: it plays even when notification sounds are off
  if (message.sound?.url) return mediaUrl(message.sound.url);
  if (isSilent) return null;
  const chosen = chat?.notify_sound?.url || message.sender?.notify_sound?.url;
  return chosen ? mediaUrl(chosen) : RECEIVE_SOUND;
}

/** Whether and how the user is told; null when nobody needs to be. */
export function alertFor(news: NewMessage, listener: Listener): Alert | null {
  const { message, senderId } = news;
  const { ownId, chat, isMuted, isWatching, wantsSilence } = listener;
  if (!message || !senderId || senderId === ownId || isWatching || isMuted) return null;

  const isChannel = news.chatKind === "channel" || chat?.kind === "channel";
  const isGroup = !isChannel && chat?.is_group === true;
  const sender = message.sender?.username;
  const preview = bodyOf(message, ownId);
  const body = isGroup && sender ? `${sender}: ${preview}` : preview;
  const avatar = (isChannel && (news.chatAvatar || chat?.avatar_url)) || message.sender?.avatar_url;
  const silent = message.silent === true || wantsSilence;

  let title = sender || translate("Новое сообщение");
  if (isChannel) title = news.chatName || chat?.name || translate("Канал");
  else if (isGroup) title = chat?.name || translate("Группа");
  return {
    title,
    // by whole characters: half an emoji is a box
    body: [...body.slice(0, 2 * MAX_BODY_LENGTH)].slice(0, MAX_BODY_LENGTH).join(""),
    ...(avatar && { avatar: mediaUrl(avatar) }),
    silent,
    sound: soundOf(message, chat, silent),
  };
}
