import type { ChatWallpaperInfo, WallBan } from "@/server/api/records";
import type { Service } from "../context";
import type { Collection } from "../store";
import { blocks, profileOf } from "./people";
import { isFeed, type KeptMessage, memberOf, messagesOf, type Room, rooms } from "./rooms";

/** What one person set for the Wall. */
export interface WallReader {
  id: string;
  seen_at?: string;
  translate?: boolean;
  muted_authors?: string[];
  notify_muted?: string[];
  ban?: WallBan;
}

export const wallReaders = (service: Service): Collection<WallReader> =>
  service.store.collection<WallReader>("wall-readers");

type Sight = (message: KeptMessage) => boolean;

/** Which messages of a chat this person sees. */
export function sightOf(service: Service, room: Room, userId: string): Sight {
  const from = memberOf(room, userId).sees_from ?? "";
  const isThere: Sight = (message) =>
    !message.deleted && message.created_at >= from && !message.hidden_for?.includes(userId);
  if (room.kind !== "wall") return isThere;

  const profile = profileOf(service, userId);
  const mutedAuthors = wallReaders(service).get(userId)?.muted_authors ?? [];
  return (post) => {
    if (!isThere(post)) return false;
    if (post.sender_id === userId) return true;
    if (post.wall_hidden && !profile?.is_admin) return false;
    // whoever didn't ask for adult posts gets only those marked as fit for everybody
    return (post.wall_safe || profile?.allow_adult === true) && !mutedAuthors.includes(post.sender_id);
  };
}

export function lastSeen(service: Service, room: Room, userId: string): KeptMessage | undefined {
  return messagesOf(service, room)
    .all()
    .findLast(sightOf(service, room, userId));
}

interface Unread {
  count: number;
  /** Whether an unread message names this person or answers one of theirs. */
  mention: boolean;
}

/** Up to when this person has read. On the Wall a new account starts with what is written from its first day on. */
function readTimeOf(service: Service, room: Room, userId: string): string {
  if (room.kind !== "wall") return memberOf(room, userId).read_at ?? "";
  return wallReaders(service).get(userId)?.seen_at ?? profileOf(service, userId)?.created_at ?? "";
}

/** Own messages never count, and neither do those of people whom one has blocked. */
export function unreadOf(service: Service, room: Room, userId: string): Unread {
  const messages = messagesOf(service, room);
  const sees = sightOf(service, room, userId);
  const readAt = readTimeOf(service, room, userId);
  const unread: Unread = { count: 0, mention: false };
  const isVisitor = room.kind !== "wall" && !Object.hasOwn(room.members, userId);
  if (isVisitor) return unread;
  const all = messages.all();
  for (let i = all.length - 1; i >= 0; i--) {
    const message = all[i]!;
    if (message.created_at <= readAt) break;
    if (message.sender_id === userId || !sees(message)) continue;
    if (blocks(service).get(`${userId}/${message.sender_id}`)) continue;
    unread.count++;
    unread.mention ||= callsFor(message, userId, (id) => messages.get(id));
  }
  return unread;
}

function callsFor(
  message: KeptMessage,
  userId: string,
  find: (id: string) => KeptMessage | undefined,
): boolean {
  if (message.mentions?.some((mention) => (mention as { id?: string }).id === userId)) return true;
  return message.reply_to != null && find(message.reply_to.id)?.sender_id === userId;
}

const MEDIA_FIELDS = ["file_url", "poster_url", "voice_url", "video_url", "video_poster"] as const;

/** The storage keys that a message names. */
export const storageKeysOf = (message: KeptMessage): string[] =>
  MEDIA_FIELDS.flatMap((field) => (message[field]?.startsWith("s3://") ? [message[field]] : []));

const namesKey = (wallpaper: ChatWallpaperInfo | null | undefined, key: string): boolean =>
  wallpaper?.url === key || wallpaper?.poster === key || wallpaper?.anim === key;

/** Whether a message or a wallpaper that this person sees shows the file. */
export function seesFile(service: Service, userId: string, fileId: string): boolean {
  const key = `s3://${fileId}`;
  return rooms(service)
    .filter((room) => isFeed(room) || Object.hasOwn(room.members, userId))
    .some((room) => {
      if (namesKey(room.wallpaper, key) || namesKey(memberOf(room, userId).wallpaper, key)) return true;
      const sees = sightOf(service, room, userId);
      return messagesOf(service, room)
        .all()
        .some((message) => storageKeysOf(message).includes(key) && sees(message));
    });
}
