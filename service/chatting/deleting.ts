/*
 * Clears a person out of the chats. Their messages on a wall are erased first; groups and channels
 * created by others then lose the messages and the membership, while their remaining rooms are
 * removed whole, for everybody in them.
 */
import type { Service } from "../context";
import { leaveRoom, removeRoom } from "./opening";
import { eraseMessage, tellChanged } from "./posting";
import { messagesOf, type Room, rooms, roomsOf } from "./rooms";

function eraseMessagesOf(service: Service, room: Room, userId: string): void {
  const own = messagesOf(service, room).filter(({ sender_id, deleted }) => sender_id === userId && !deleted);
  for (const message of own) eraseMessage(service, room, message);
  // One signal covers the whole batch, and none goes out when nothing was erased.
  if (own.length > 0) tellChanged(service, room);
}

/** An account is gone: so are its conversations with one other person, its channels, and its words elsewhere. */
export function forgetPerson(service: Service, userId: string): void {
  for (const room of rooms(service).filter(({ kind }) => kind === "wall"))
    eraseMessagesOf(service, room, userId);
  for (const room of roomsOf(service, userId)) {
    if (room.kind === "group" || (room.kind === "channel" && room.creator !== userId)) {
      eraseMessagesOf(service, room, userId);
      // Erasing a pinned message patches the stored room, so it is looked up again before leaving.
      leaveRoom(service, rooms(service).get(room.id) ?? room, userId);
    } else {
      removeRoom(service, room, userId);
    }
  }
}
