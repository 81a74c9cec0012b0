import type { Service } from "../context";
import {
  type KeptMessage,
  managesChannel,
  memberIds,
  memberOf,
  messagesOf,
  patchMember,
  type Room,
} from "./rooms";
import { sightOf, wallReaders } from "./sight";

/** Whom a read mark concerns: not the thousand other subscribers of a channel. */
function readMarkAudience(room: Room): string[] {
  if (room.kind === "wall") return [];
  return room.kind === "channel" ? memberIds(room).filter((id) => managesChannel(room, id)) : memberIds(room);
}

/** Reads everything incoming up to a message, by default to the end; tells how much was new. */
export function markRead(service: Service, room: Room, userId: string, upTo?: KeptMessage): number {
  if (room.kind === "wall") {
    markWallSeen(service, userId);
    return 0;
  }
  if (!Object.hasOwn(room.members, userId)) return 0;
  const messages = messagesOf(service, room);
  const sees = sightOf(service, room, userId);
  const readAt = memberOf(room, userId).read_at ?? "";
  const end = upTo?.created_at ?? messages.all().at(-1)?.created_at ?? "";
  const fresh: KeptMessage[] = [];
  for (const message of messages.all().reverse()) {
    if (message.created_at <= readAt) break;
    if (message.created_at <= end && message.sender_id !== userId && sees(message)) fresh.push(message);
  }
  if (fresh.length === 0) return 0;

  const now = service.now();
  patchMember(service, room.id, userId, { read_at: end });
  if (room.kind !== "channel") {
    // a change like any other, so that a device that missed the event finds it in its next sync
    for (const message of fresh) {
      const read_by = [...(message.read_by ?? []), { id: userId, read_at: now }];
      messages.put({ ...message, read_by, changed_at: now });
    }
  }
  service.push(readMarkAudience(room), {
    type: "read",
    chat_id: room.id,
    reader_id: userId,
    // whoever hears of it takes everything up to then for read
    read_at: upTo ? end : now,
  });
  service.push([userId], { type: "chat_changed" });
  return fresh.length;
}

export function markWallSeen(service: Service, userId: string): void {
  const readers = wallReaders(service);
  readers.put({ ...readers.get(userId), id: userId, seen_at: service.now() });
}
