import { randomUUID } from "node:crypto";
import type { Message } from "@/server/api/records";
import { Refusal, refuse, type Service } from "../context";
import { keyOf } from "../files";
import { accountsOf } from "../profiles";
import type { Draft } from "./composing";
import { hasBlocked, profileOf } from "./people";
import {
  type KeptMessage,
  managesChannel,
  memberIds,
  messagesOf,
  othersIn,
  type Room,
  readableRoom,
  rooms,
} from "./rooms";
import { sightOf, wallReaders } from "./sight";
import { messageFor, senderWithSound } from "./views";

/** Whose screens follow a chat: its members, and for the Wall whoever looks at it right now. */
export function audienceOf(service: Service, room: Room): string[] {
  if (room.kind !== "wall") return memberIds(room);
  return accountsOf(service)
    .all()
    .filter(({ id }) => service.live.connections(id).some(({ viewing }) => viewing === room.id))
    .map(({ id }) => id);
}

/**
 * Something in the chat is no longer as it was: an edit, a deletion, a pin. No event of its own exists for
 * these; a "new message" without the message makes lists refresh and open windows sync, and nobody is notified.
 */
export function tellChanged(service: Service, room: Room, userIds = audienceOf(service, room)): void {
  service.push(userIds, { type: "new_message", chat_id: room.id });
}

function requireNoBlock(service: Service, room: Room, userId: string): void {
  for (const other of othersIn(room, userId)) {
    if (hasBlocked(service, userId, other)) refuse(403, "Вы заблокировали этого человека");
    if (hasBlocked(service, other, userId)) refuse(403, "Этот человек ограничил переписку с вами");
  }
}

/** Ends with the reason when this person can't write into the chat now. */
export function requireWriter(service: Service, room: Room, userId: string): void {
  switch (room.kind) {
    case "channel":
      if (!managesChannel(room, userId)) refuse(403, "В канал пишут только его владелец и админы");
      return;
    case "wall": {
      const ban = wallBanOf(service, userId);
      if (ban) throw new Refusal(403, { error: "Вам запретили писать на Стену", wall_ban: ban });
      return;
    }
    case "direct":
      if (room.pending_for) refuse(403, "Писать можно, когда запрос на переписку принят");
      requireNoBlock(service, room, userId);
      return;
    case "secret":
      if (room.secret?.state !== "active") refuse(403, "Секретный чат ещё не принят");
      requireNoBlock(service, room, userId);
      return;
    case "system":
      if (othersIn(room, userId).some((id) => profileOf(service, id)?.readonly_bot)) {
        refuse(403, "Сюда нельзя писать");
      }
  }
}

/** The ban that holds now, if any. */
export function wallBanOf(service: Service, userId: string) {
  const ban = wallReaders(service).get(userId)?.ban;
  return ban && (!ban.until || Date.parse(ban.until) > Date.now()) ? ban : null;
}

interface PostOptions {
  /** Time of a message that is added to the past, as in sample data: nobody is notified of it. */
  at?: string;
}

/** A video note comes without a still picture, and shows one before it has loaded. */
function addStill(service: Service, draft: Draft): Draft {
  if (!draft.video_url || draft.video_poster) return draft;
  return { ...draft, video_poster: service.files.get(keyOf(draft.video_url) ?? "")?.preview ?? null };
}

/** Stores a new message, then tells everybody whom it concerns. */
export function post(
  service: Service,
  room: Room,
  senderId: string,
  draft: Draft,
  { at }: PostOptions = {},
): KeptMessage {
  const now = at ?? service.now();
  const message = messagesOf(service, room).put({
    id: randomUUID(),
    chat: room.id,
    sender_id: senderId,
    created_at: now,
    changed_at: now,
    ...addStill(service, draft),
  });
  if (!at) tellNew(service, room, message);
  return message;
}

function tellNew(service: Service, room: Room, message: KeptMessage): void {
  const audience = audienceOf(service, room);
  if (room.kind === "wall") {
    // everybody reads the Wall: its lists refresh, but nobody is notified
    tellChanged(service, room, audience);
    return;
  }
  const blockers = audience.filter((id) => hasBlocked(service, id, message.sender_id));
  const tell = (userIds: string[], record: Message) =>
    service.push(
      userIds,
      {
        type: "new_message",
        message: {
          ...record,
          ...(message.sender_id && { sender: senderWithSound(service, message.sender_id) }),
        },
        chat_id: room.id,
        chat_kind: room.kind,
        chat_name: room.name ?? "",
        chat_avatar: room.avatar_url ?? null,
      },
      { outer: "new_message" },
    );
  const others = audience.filter((id) => id !== message.sender_id && !blockers.includes(id));
  tell(others, messageFor(service, room, message));
  // the sender's other tabs and this one recognise their copy by its `client_id`
  if (message.sender_id) tell([message.sender_id], messageFor(service, room, message, message.sender_id));
  if (blockers.length > 0) tellChanged(service, room, blockers);
}

export interface Found {
  room: Room;
  message: KeptMessage;
}

/** The message, for somebody who sees it. */
export function findMessage(service: Service, userId: string, id: string): Found {
  for (const room of rooms(service).all()) {
    const message = messagesOf(service, room).get(id);
    if (!message) continue;
    readableRoom(service, userId, room.id);
    if (sightOf(service, room, userId)(message)) return { room, message };
  }
  return refuse(404, "Сообщение не найдено");
}

/** Changes a message so that the next sync of everybody finds it. */
export function patchMessage(
  service: Service,
  { room, message }: Found,
  fields: Partial<KeptMessage>,
): Found {
  const changed = { ...message, ...fields, changed_at: service.now() };
  return { room, message: messagesOf(service, room).put(changed) };
}

/** Nothing of a deleted message stays but the fact, which syncs pass on. */
export function eraseMessage(service: Service, room: Room, message: KeptMessage): void {
  const { id, chat, sender_id, created_at } = message;
  messagesOf(service, room).put({
    id,
    chat,
    sender_id,
    created_at,
    changed_at: service.now(),
    deleted: true,
  });
  if (room.pinned === id) rooms(service).patch(room.id, { pinned: null });
}
