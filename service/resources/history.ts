/*
 * Reads chats without changing them: pages of history, changes since a moment, text search and the
 * media gallery. The routes first find a room that the caller may read, then pass its messages
 * through sightOf, so what the caller can't see never arrives as content. readPage does the
 * cutting for both the sync route and the plain list. It relies on messages being stored oldest
 * first, while search and gallery answer newest first.
 */
import type { Message, MessageSearchHit, MessageSender, Post, SyncReply } from "@/server/api/records";
import { faceOf, nameOf, profileOf, senderOf } from "../chatting/people";
import { maskHidden } from "../chatting/preview";
import {
  isFeed,
  type KeptMessage,
  memberIds,
  messagesOf,
  othersIn,
  type Room,
  readableRoom,
  rooms,
  roomsOf,
} from "../chatting/rooms";
import { sightOf } from "../chatting/sight";
import { messageFor } from "../chatting/views";
import { type Api, callerOf, refuse, type Service } from "../context";

/**
 * The usual number applies when none or a bad one is asked for; the other is the ceiling.
 */
const LIMITS = {
  sync: { usual: 50, most: 200 },
  search: { usual: 20, most: 50 },
  media: { usual: 42, most: 42 },
};
/**
 * Counted after trimming.
 */
const SHORTEST_QUERY = 2;

/**
 * With the sync limits, "500" gives 200, "30" gives 30, and "0", "2.5", "abc" or nothing gives 50.
 */
export function limitOf(value: string | undefined, { usual, most }: { usual: number; most: number }): number {
  const limit = Number(value);
  return Number.isInteger(limit) && limit > 0 ? Math.min(limit, most) : usual;
}

export type Page = Pick<SyncReply, "deleted" | "now" | "has_more" | "has_newer"> & { messages: Post[] };
/**
 * Raw query strings. If several places are given, since wins, then before, after and around.
 */
export type PageQuery = Partial<Record<"since" | "before" | "after" | "around" | "limit", string>>;

/** A piece of a chat's history, oldest first: what changed, or the messages at one place of it. */
export function readPage(service: Service, room: Room, userId: string, query: PageQuery): Page {
  const { since, before, after, around } = query;
  const all = messagesOf(service, room).all();
  const sees = sightOf(service, room, userId);
  const page = (messages: KeptMessage[], rest: Partial<Page> = {}): Page => ({
    messages: messages.map((message) => messageFor(service, room, message, userId)),
    deleted: [],
    has_more: false,
    has_newer: false,
    ...rest,
    now: service.now(),
  });
  // Changes come whole, without a limit. A changed message that the caller can't see is reported
  // as deleted, so that the client drops its copy.
  if (since) {
    const changed = all.filter(({ changed_at }) => changed_at > since);
    return page(changed.filter(sees), {
      deleted: changed.filter((message) => !sees(message)).map(({ id }) => id),
    });
  }

  // Hidden messages go before the cutting, otherwise pages would come out short and the flags
  // wrong.
  const seen = all.filter(sees);
  const limit = limitOf(query.limit, LIMITS.sync);
  // Without a place it is the latest page: of 120 messages with a limit of 50, those from 70 up to
  // 120.
  let from = Math.max(0, seen.length - limit);
  let to = seen.length;
  if (before) {
    // When nothing is older, findLastIndex gives -1, so the end is 0 and the page is empty.
    to = seen.findLastIndex(({ created_at }) => created_at < before) + 1;
    from = Math.max(0, to - limit);
  } else if (after) {
    const next = seen.findIndex(({ created_at }) => created_at > after);
    // When nothing is newer, the page starts at the end and is empty, with has_newer false.
    from = next < 0 ? seen.length : next;
    to = Math.min(seen.length, from + limit);
  } else if (around) {
    const at = seen.findIndex(({ id }) => id === around);
    // The message is gone or hidden from the caller: an empty page with both flags false.
    if (at < 0) return page([]);
    // With a limit of 5 and the message at 10, this takes 8 to 12. Near the start the page isn't
    // centred: for 1 it takes 0 to 4.
    from = Math.max(0, at - Math.floor(limit / 2));
    to = Math.min(seen.length, from + limit);
  }
  return page(seen.slice(from, to), { has_more: from > 0, has_newer: to < seen.length });
}

/**
 * The endings that chats draw as photo or video: files with any other appear as file cards, and are listed as files.
 */
const EXTENSIONS: Record<string, RegExp> = {
  photo: /\.(jpe?g|png|gif|webp|svg|bmp)$/i,
  video: /\.(mp4|mov|m4v|webm)$/i,
  music: /\.(mp3|wav|m4a|aac|ogg|oga|opus|flac|weba)$/i,
};

/** Under which heading of the gallery a message belongs. */
function mediaKindOf(message: KeptMessage): string | null {
  // The order decides: a message with a voice_url is voice whatever else it carries.
  if (message.voice_url) return "voice";
  if (message.video_url) return "video";
  if (!message.file_url) return null;
  const name = message.file_name || message.file_url;
  const kind = Object.keys(EXTENSIONS).find((type) => EXTENSIONS[type]?.test(name)) ?? "file";
  // Photos and videos sent as plain files are listed as files, but music stays music.
  return message.download_only && kind !== "music" ? "file" : kind;
}

function hitOf(service: Service, room: Room, message: KeptMessage, userId: string): MessageSearchHit {
  // Chats with one other side take their title and picture from that person's profile, others from
  // the room.
  const peerId = room.kind === "direct" || room.kind === "system" ? othersIn(room, userId)[0] : undefined;
  const peer = peerId ? profileOf(service, peerId) : undefined;
  // Filled only when there is no written text, which is also when the search looks into the
  // transcript.
  const transcript = message.content ? null : (message.voice_transcript ?? null);
  return {
    id: message.id,
    chat: {
      id: room.id,
      kind: room.kind,
      title: peer?.username ?? room.name ?? "",
      is_group: room.kind === "group",
      peer_id: peerId ?? null,
      avatar_url: peer ? (peer.avatar_url ?? null) : (room.avatar_url ?? null),
    },
    sender: faceOf(service, message.sender_id),
    text: message.content ? maskHidden(message) : transcript,
    transcript,
    created_at: message.created_at,
  };
}

/** Reading what was written: new pages, changes, search, media. Nothing here marks anything as read. */
export function history(api: Api, service: Service): void {
  /** Everybody in the chat, and whoever else wrote on this page, as they are called and look today. */
  const authorsOf = (room: Room, messages: Message[]): MessageSender[] => {
    // A missing sender becomes an empty list, which flatMap drops.
    const ids = new Set(messages.flatMap(({ sender_id }) => sender_id ?? []));
    // For feeds the members are left out, so only those who wrote on this page are named.
    if (!isFeed(room)) for (const id of memberIds(room)) ids.add(id);
    return [...ids].filter((id) => nameOf(service, id)).map((id) => senderOf(service, id));
  };

  api.get("/messages/sync/", (c) => {
    const { userId } = callerOf(c);
    // Everything except the chat goes on to readPage, which picks the keys it knows.
    const { chat = "", ...query } = c.req.query();
    const room = readableRoom(service, userId, chat);
    const page = readPage(service, room, userId, query);
    const reply: SyncReply = { ...page, authors: authorsOf(room, page.messages) };
    return c.json(reply);
  });

  api.get("/messages/", (c) => {
    const { userId } = callerOf(c);
    const room = readableRoom(service, userId, c.req.query("chat") ?? "");
    return c.json(readPage(service, room, userId, {}).messages);
  });

  api.get("/messages/search/", (c) => {
    const { userId } = callerOf(c);
    const { q = "", chat, before, limit: wanted } = c.req.query();
    const text = q.trim().toLowerCase();
    // Too short a query is an empty result and not an error, so the client can ask while somebody
    // is still typing.
    if (text.length < SHORTEST_QUERY) return c.json({ items: [], has_more: false });
    const limit = limitOf(wanted, LIMITS.search);
    // Only an explicit false turns walls off; a missing setting counts as on.
    const hasWall = profileOf(service, userId)?.wall_enabled !== false;
    const places = chat
      ? [readableRoom(service, userId, chat)]
      : [...roomsOf(service, userId), ...rooms(service).filter(({ kind }) => kind === "wall" && hasWall)];
    const hits = places
      // what a secret chat holds is unreadable here
      .filter(({ kind }) => kind !== "secret")
      .flatMap((room) => {
        const sees = sightOf(service, room, userId);
        const isHit = (message: KeptMessage) =>
          (!before || message.created_at < before) &&
          (message.content || message.voice_transcript || "").toLowerCase().includes(text) &&
          sees(message);
        // one more than a page from each chat is enough to know whether another page follows
        return messagesOf(service, room)
          .filter(isHit)
          .slice(-limit - 1)
          .map((message) => ({ room, message }));
      })
      .sort((a, b) => (a.message.created_at < b.message.created_at ? 1 : -1));
    // With a limit of 20 each chat gave up to 21 hits, so 21 or more in total prove that another
    // page follows. The next one is asked for with the created_at of the last hit as before.
    return c.json({
      items: hits.slice(0, limit).map(({ room, message }) => hitOf(service, room, message, userId)),
      has_more: hits.length > limit,
    });
  });

  api.get("/messages/media/", (c) => {
    const { userId } = callerOf(c);
    const { chat = "", type = "", before } = c.req.query();
    const room = readableRoom(service, userId, chat);
    if (room.kind === "secret") refuse(400, "В секретном чате нет общей галереи");
    const sees = sightOf(service, room, userId);
    const counts: Record<string, number> = {};
    const found: KeptMessage[] = [];
    // Runs newest first, so the found messages need no sorting.
    for (const message of messagesOf(service, room).all().reverse()) {
      const kind = mediaKindOf(message);
      if (!kind || !sees(message)) continue;
      // Counted before the tests for type and place, so the totals cover the whole chat and don't
      // shrink from page to page.
      counts[kind] = (counts[kind] ?? 0) + 1;
      if (kind === type && (!before || message.created_at < before)) found.push(message);
    }
    const limit = LIMITS.media.most;
    return c.json({
      results: found.slice(0, limit).map((message) => messageFor(service, room, message, userId)),
      counts,
      has_more: found.length > limit,
    });
  });
}
