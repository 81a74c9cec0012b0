import type { WindowEvents } from "@/platform/events";
import type { ChatKind, Message, Pet, WallBan } from "@/server/api/records";
import type { SocketMessage } from "@/server/socket";
import { type Fields, isFields, liveKind } from "./kinds";

type Detail<Name extends keyof WindowEvents> = WindowEvents[Name];

const isMissing = (value: unknown): value is null | undefined => value === null || value === undefined;

/** Ids are texts; some servers send numbers. Empty when there is none. */
const idIn = (value: unknown): string =>
  typeof value === "string" || typeof value === "number" ? String(value) : "";
const textIn = (value: unknown): string | undefined => (typeof value === "string" ? value : undefined);

/** An event about a chat, with all its fields for the listeners. */
export function readChatEvent(fields: Fields) {
  const chat_id = idIn(fields.chat_id);
  return chat_id ? { ...fields, chat_id } : null;
}

export function readReaction(fields: Fields): Omit<Detail<"velk:reaction">, "at"> | null {
  const { reactions } = fields;
  const [chat_id, message_id] = [idIn(fields.chat_id), idIn(fields.message_id)];
  if (!chat_id || !message_id || !Array.isArray(reactions) || !reactions.every(isFields)) return null;
  return {
    ...fields,
    chat_id,
    message_id,
    reactions: reactions as unknown as Detail<"velk:reaction">["reactions"],
  };
}

export function readRemoval(fields: Fields) {
  const chatId = idIn(fields.chat_id);
  return chatId ? { chatId, by: idIn(fields.by), reason: fields.reason } : null;
}

export function readInlineResults(fields: Fields): Detail<"velk:inline"> | null {
  const query_id = idIn(fields.query_id);
  return query_id && Array.isArray(fields.results) ? { ...fields, query_id, results: fields.results } : null;
}

export function readReceipt(fields: Fields): Detail<"velk:read"> | null {
  const [chat_id, reader_id] = [idIn(fields.chat_id), idIn(fields.reader_id)];
  return chat_id && reader_id
    ? { ...fields, chat_id, reader_id, read_at: textIn(fields.read_at) ?? "" }
    : null;
}

export function readPresence(fields: Fields) {
  const userId = idIn(fields.profile_id);
  return userId ? { userId, isOnline: Boolean(fields.online) } : null;
}

/** No ban means that it was lifted. */
export function readWallBan({ ban }: Fields): { ban: WallBan | null } | null {
  if (isMissing(ban)) return { ban: null };
  return isFields(ban) ? { ban } : null;
}

export function readVibe({ from, vibe }: Fields) {
  const score = isMissing(vibe) ? Number.NaN : Number(vibe);
  return Number.isFinite(score) ? { score, name: isFields(from) ? textIn(from.username) : undefined } : null;
}

interface Named {
  id?: string;
  username?: string;
}

/** Something was done to a pet. */
export interface PetNotification {
  by?: Named | null;
  pet?: Partial<Pet> | null;
  /** "home", "feed", or anything else for a stroke. */
  action?: string;
  reason?: string;
  chat?: { name?: string } | null;
}

export function readPetEvent(fields: Fields): PetNotification | null {
  const { by, pet, chat } = fields;
  return [by, pet, chat].every((part) => isMissing(part) || isFields(part)) ? fields : null;
}

/** A pet has come, gone or changed. `isGone`: this user doesn't see it any more. */
export function readPetMove({ pet, gone }: Fields) {
  if (!isFields(pet) || !idIn(pet.id)) return null;
  return { pet: { ...(pet as Partial<Pet>), id: idIn(pet.id) }, isGone: gone === true };
}

const readRoar = ({ on, from_username }: Fields) => ({
  isOn: Boolean(on),
  name: textIn(from_username),
});

/** What an event says about a new message. Without `message` something else in the chat has changed. */
export interface NewMessage {
  message: Message | null;
  chatId: string | null;
  senderId: string | null;
  chatKind?: ChatKind;
  chatName?: string;
  chatAvatar?: string | null;
}

/** Whether the record has its parts in the form in which everybody takes them for granted. */
function isMessage(value: unknown): value is Message {
  if (!isFields(value) || !idIn(value.id)) return false;
  const { content, sender, entities, mentions } = value;
  const isList = (list: unknown) => isMissing(list) || (Array.isArray(list) && list.every(isFields));
  return (
    (isMissing(content) || typeof content === "string") &&
    (isMissing(sender) || isFields(sender)) &&
    isList(entities) &&
    isList(mentions)
  );
}

/** The fields lie in the frame's `data`, or in the frame itself when it has none. */
export function readNewMessage(frame: SocketMessage): NewMessage {
  const fields = isFields(frame.data) ? frame.data : frame;
  const record = fields.message ?? frame.message;
  const message = isMessage(record) ? record : null;
  return {
    message,
    chatId: idIn(fields.chat_id ?? message?.chat) || null,
    senderId: idIn(message?.sender?.id ?? message?.sender_id) || null,
    chatKind: textIn(fields.chat_kind) as ChatKind | undefined,
    chatName: textIn(fields.chat_name),
    chatAvatar: textIn(fields.chat_avatar),
  };
}

/** What the server tells, and how it is looked at. */
export const liveKinds = {
  reaction: liveKind("reaction", readReaction),
  chatRequest: liveKind("chat_request", readChatEvent),
  chatRemoved: liveKind("chat_removed", readRemoval),
  groupUpdated: liveKind("group_updated", readChatEvent),
  secretChat: liveKind("secret_chat", readChatEvent),
  wallpaper: liveKind("wallpaper", readChatEvent),
  inlineResults: liveKind("inline_results", readInlineResults),
  read: liveKind("read", readReceipt),
  presence: liveKind("presence", readPresence),
  wallBan: liveKind("wall_ban", readWallBan),
  vibe: liveKind("vibe", readVibe),
  pet: liveKind("pet", readPetEvent),
  petMoved: liveKind("pet_moved", readPetMove),
  roar: liveKind("rov", readRoar),
  /** Something about the chats is new; what exactly, only they tell. */
  chatChanged: liveKind("chat_changed", (fields) => fields),
  newMessage: liveKind("new_message", (_, frame) => readNewMessage(frame)),
};
