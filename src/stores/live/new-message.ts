import { translate } from "@/platform/i18n";
import { mediaUrl } from "@/server/api";
import type { Chat, ChatKind, Message, MessageBurst } from "@/server/api/records";
import type { SocketMessage } from "@/server/socket";

export const RECEIVE_SOUND = "/sounds/receive.mp3";
const MAX_BODY_LENGTH = 150;

/** What a frame says about a new message. Without the message itself only something in the chat has changed. */
export interface NewMessage {
  message: Message | null;
  chatId: string | null;
  senderId: string | null;
  chatKind?: ChatKind;
  chatName?: string;
  chatAvatar?: string | null;
}

interface MessageFields {
  message?: Message | null;
  chat_id?: unknown;
  chat_kind?: ChatKind;
  chat_name?: string;
  chat_avatar?: string | null;
}

/** The fields lie in the frame's `data`, or in the frame itself when it has none. */
export function readNewMessage(frame: SocketMessage): NewMessage {
  const fields = (frame.data ?? frame) as MessageFields;
  const message = fields.message ?? (frame as MessageFields).message ?? null;
  const chatId = fields.chat_id ?? message?.chat;
  const senderId = message?.sender?.id ?? message?.sender_id;
  return {
    message,
    chatId: chatId ? String(chatId) : null,
    senderId: senderId ? String(senderId) : null,
    chatKind: fields.chat_kind,
    chatName: fields.chat_name,
    chatAvatar: fields.chat_avatar,
  };
}

/** The effect that somebody else's message plays over the whole chat, if it brings one. */
export function burstOf({ message, chatId, senderId }: NewMessage, ownId: string): MessageBurst | null {
  if (!message?.effect || !senderId || senderId === ownId) return null;
  const { id, effect, sticker, content } = message;
  return sticker?.file_url || content ? { chat_id: chatId ?? "", id, effect, sticker, content } : null;
}

function previewOf({ content, sticker, video_url, voice_url, file_url }: Message): string {
  const text = content?.trim();
  if (text) return text;
  if (sticker) return translate("Стикер");
  if (video_url) return translate("Видео-сообщение");
  if (voice_url) return translate("Голосовое сообщение");
  return file_url ? translate("Файл") : translate("Новое сообщение");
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
  // a sound sent with the message is part of it: it plays even when the usual ones are off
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
  const preview = previewOf(message);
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
