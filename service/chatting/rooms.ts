import type {
  ChatKind,
  ChatWallpaperInfo,
  NotificationSound,
  ReplyRef,
  TextEntity,
} from "@/server/api/records";
import { Refusal, refuse, type Service } from "../context";
import type { Membership, StoredChat, StoredMessage } from "../records";
import type { Collection } from "../store";

export const GROUP_RIGHTS = ["info", "add", "remove", "delete", "admins"] as const;

/** One member's view of a chat. `rights`, even an empty list, make an administrator. */
export interface Member extends Membership {
  /** Joined what had been a private conversation: sees it from here on. */
  sees_from?: string;
  wallpaper?: ChatWallpaperInfo | null;
  translate_out?: boolean;
  translate_in?: boolean;
}

export interface ChannelFields {
  username: string;
  description: string;
  sign_posts: boolean;
  comments_enabled: boolean;
  /** Only for channels connected by a link. */
  tg_state?: "pending" | "active" | "error";
}

export interface Room extends StoredChat {
  members: Record<string, Member>;
  /** Id of the pinned message. */
  pinned?: string | null;
  notify_sound?: NotificationSound | null;
  wallpaper?: ChatWallpaperInfo | null;
  channel?: ChannelFields;
}

export interface KeptReaction {
  key: string;
  emoji: string;
  custom?: { id: string; url: string; repaint?: boolean };
  users: string[];
}

export interface KeptPoll {
  options: Array<{ id: string; text: string }>;
  anonymous: boolean;
  /** Who chose which option. */
  votes: Record<string, string>;
}

/** A message as the service keeps it: who reacted, voted or looked stays here and is counted for each reader. */
export interface KeptMessage extends Omit<StoredMessage, "reactions" | "reply_to" | "sender"> {
  reply_to?: (Pick<ReplyRef, "id"> & { quote?: string }) | null;
  entities?: TextEntity[] | null;
  reactions?: KeptReaction[];
  effect_seen_by?: string[];
  /** The words of a recording. Nobody here can listen: only the sample's have them. */
  spoken?: string;
  poll?: KeptPoll;
  viewed_by?: string[];
  comments_count?: number;
  wall_safe?: boolean;
  wall_hidden?: boolean;
}

export const rooms = (service: Service): Collection<Room> => service.store.collection<Room>("chats");

/** Call it only with the id of a chat that exists: the id becomes part of a file name. */
export const messagesOf = (service: Service, room: Pick<Room, "id">): Collection<KeptMessage> =>
  service.store.collection<KeptMessage>(`messages/${room.id}`);

export const isFeed = (room: Pick<Room, "kind">): boolean => room.kind === "channel" || room.kind === "wall";

const notFound = (): never => {
  // some parts of the client read `error`, others `detail`
  throw new Refusal(404, { error: "Чат не найден", detail: "Чат не найден" });
};

/** The chat, for somebody who is in it. */
export function roomOf(service: Service, userId: string, chatId: string): Room {
  const room = rooms(service).get(chatId);
  return room && Object.hasOwn(room.members, userId) ? room : notFound();
}

/** The chat, for somebody who may read it: channels and the Wall are open to everybody. */
export function readableRoom(service: Service, userId: string, chatId: string): Room {
  const room = rooms(service).get(chatId);
  return room && isFeed(room) ? room : roomOf(service, userId, chatId);
}

export const roomsOf = (service: Service, userId: string): Room[] =>
  rooms(service).filter((room) => Object.hasOwn(room.members, userId));

export const memberIds = (room: Room): string[] => Object.keys(room.members);

export const othersIn = (room: Room, userId: string): string[] =>
  memberIds(room).filter((id) => id !== userId);

export const memberOf = (room: Room, userId: string): Member =>
  Object.hasOwn(room.members, userId) ? (room.members[userId] ?? {}) : {};

/** Changes what one member sees of a chat; the chat itself stays as old as it is. */
export function patchMember(service: Service, chatId: string, userId: string, fields: Partial<Member>): Room {
  const room = rooms(service).get(chatId);
  if (!room) return notFound();
  const members = { ...room.members, [userId]: { ...memberOf(room, userId), ...fields } };
  return rooms(service).put({ ...room, members });
}

export function patchRoom(service: Service, room: Room, fields: Partial<Room>): Room {
  return rooms(service).put({
    ...(rooms(service).get(room.id) ?? room),
    ...fields,
    updated_at: service.now(),
  });
}

export function rightsIn(room: Room, userId: string): readonly string[] {
  if (room.kind !== "group") return [];
  return room.creator === userId ? GROUP_RIGHTS : (memberOf(room, userId).rights ?? []);
}

export function requireRight(room: Room, userId: string, right: (typeof GROUP_RIGHTS)[number]): void {
  if (room.kind !== "group") refuse(400, "Это можно только в группе");
  if (!rightsIn(room, userId).includes(right)) refuse(403, "У вас нет такого права в этой группе");
}

/** Who writes in a channel: its owner and administrators. */
export const managesChannel = (room: Room, userId: string): boolean =>
  room.kind === "channel" && (room.creator === userId || memberOf(room, userId).rights !== undefined);

/** Two people who know each other: a chat in which both appear by name. */
export const sharesRoom = (service: Service, one: string, other: string): boolean =>
  roomsOf(service, one).some((room) => !isFeed(room) && Object.hasOwn(room.members, other));

/** Everybody who sees this person in a list of participants. */
export function acquaintancesOf(service: Service, userId: string): Set<string> {
  const people = new Set<string>();
  for (const room of roomsOf(service, userId)) {
    if (!isFeed(room)) for (const id of memberIds(room)) people.add(id);
  }
  people.delete(userId);
  return people;
}

export function findRoom(
  service: Service,
  kind: ChatKind,
  members: [string] | [string, string],
): Room | undefined {
  return rooms(service).find(
    (room) =>
      room.kind === kind &&
      memberIds(room).length === members.length &&
      members.every((id) => Object.hasOwn(room.members, id)),
  );
}
