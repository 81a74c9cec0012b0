import { createHash, randomUUID } from "node:crypto";
import type { ChatKind, ProfileRecord } from "@/server/api/records";
import { Refusal, refuse, type Service } from "../context";
import { accountsOf, createAccount } from "../profiles";
import type { Account } from "../records";
import { hasBlocked, nameOf, profileOf } from "./people";
import { findRoom, type Member, memberIds, memberOf, messagesOf, patchRoom, type Room, rooms } from "./rooms";

type NewRoom = Partial<Room> & { kind: ChatKind; members: Record<string, Member> };

export function createRoom(service: Service, fields: NewRoom): Room {
  const now = fields.created_at ?? service.now();
  return rooms(service).put({ id: randomUUID(), created_at: now, updated_at: now, ...fields });
}

/** New members start with what is written from now on; what was before counts as read. */
export const freshMembers = (service: Service, ids: Iterable<string>): Record<string, Member> => {
  const read_at = service.now();
  return Object.fromEntries([...ids].map((id) => [id, { read_at }]));
};

/** Everybody named exists and hasn't blocked the one who invites. */
export function requireInvitable(service: Service, userId: string, ids: readonly string[]): void {
  for (const id of ids) {
    if (!profileOf(service, id)) refuse(404, "Такого человека нет");
    if (hasBlocked(service, id, userId)) refuse(403, "Этот человек ограничил переписку с вами");
  }
}

/** The people who open or get a new chat learn of it. */
export function tellOpened(service: Service, room: Room): void {
  const data = room.pending_for ? { type: "chat_request", chat_id: room.id } : { type: "chat_changed" };
  service.push(memberIds(room), data);
}

export function openDirect(service: Service, userId: string, peerId: string): Room {
  if (peerId === userId) refuse(400, "Для заметок себе есть Избранное");
  requireInvitable(service, userId, [peerId]);
  const known = findRoom(service, "direct", [userId, peerId]);
  // the client looks for the word "exists" and opens the chat in place of an error
  if (known) throw new Refusal(400, { detail: "This chat exists", chat_id: known.id });
  const room = createRoom(service, {
    kind: "direct",
    creator: userId,
    members: freshMembers(service, [userId, peerId]),
    pending_for: profileOf(service, peerId)?.confirm_chats ? peerId : null,
  });
  tellOpened(service, room);
  return room;
}

export function openGroup(
  service: Service,
  userId: string,
  group: { ids: readonly string[]; name: string; avatarUrl?: string | null },
): Room {
  const others = [...new Set(group.ids)].filter((id) => id !== userId);
  if (others.length === 0) refuse(400, "В группе нужен ещё хотя бы один человек");
  requireInvitable(service, userId, others);
  const room = createRoom(service, {
    kind: "group",
    creator: userId,
    name: group.name.trim() || others.map((id) => nameOf(service, id)).join(", "),
    avatar_url: group.avatarUrl ?? null,
    members: freshMembers(service, [userId, ...others]),
    pet_limit: 3,
  });
  tellOpened(service, room);
  return room;
}

export const openSaved = (service: Service, userId: string): Room =>
  findRoom(service, "saved", [userId]) ??
  createRoom(service, { kind: "saved", creator: userId, members: { [userId]: {} } });

/** The one Wall of the service. */
export const theWall = (service: Service): Room =>
  rooms(service).find(({ kind }) => kind === "wall") ??
  createRoom(service, { kind: "wall", name: "Стена", creator: null, members: {} });

/** An account that nobody signs in to: its password is random and told to no one. */
export async function botAccount(
  service: Service,
  login: string,
  profile: Partial<ProfileRecord>,
): Promise<Account> {
  const known = accountsOf(service).find((account) => account.login === login);
  if (known) return known;
  // the id follows from the name, so that two first requests at once don't leave two bots
  const hash = createHash("sha1").update(login).digest("hex");
  const id = hash.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*$/, "$1-$2-$3-$4-$5");
  return createAccount(service, {
    login,
    password: randomUUID(),
    acceptsTerms: true,
    profile: { id, is_bot: true, hide_from_search: true, ...profile },
  });
}

type RemovalReason = "declined" | "removed" | "deleted" | "left";

function tellRemoved(
  service: Service,
  userIds: string[],
  chatId: string,
  by: string,
  reason: RemovalReason,
): void {
  service.push(userIds, { type: "chat_removed", chat_id: chatId, by, reason });
}

/** Takes the chat with all its messages from everybody. */
export function removeRoom(
  service: Service,
  room: Room,
  by: string,
  reason: RemovalReason = "deleted",
): void {
  service.tell("membersGone", room.id, memberIds(room));
  messagesOf(service, room).removeWhere(() => true);
  rooms(service).remove(room.id);
  tellRemoved(service, memberIds(room), room.id, by, reason);
}

/** One member leaves or is removed; the chat stays for the others. */
function dropMember(service: Service, room: Room, userId: string): Room | null {
  const { [userId]: _gone, ...members } = room.members;
  const rest = Object.keys(members);
  if (rest.length === 0) return null;
  // a group without an owner could never be renamed or deleted again
  const successor = rest.find((id) => memberOf(room, id).rights) ?? rest[0];
  const smaller = patchRoom(service, room, {
    members,
    creator: room.creator === userId && room.kind === "group" ? successor : room.creator,
  });
  service.tell("membersGone", room.id, [userId]);
  return smaller;
}

export function leaveRoom(
  service: Service,
  room: Room,
  userId: string,
  by = userId,
  reason: RemovalReason = "left",
): void {
  const rest = dropMember(service, room, userId);
  if (!rest) {
    removeRoom(service, room, by, reason);
    return;
  }
  tellRemoved(service, [userId], room.id, by, reason);
  if (room.kind === "group") service.push(memberIds(rest), { type: "group_updated", chat_id: room.id });
}
