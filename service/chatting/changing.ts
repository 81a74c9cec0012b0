/*
 * Carries out what people do with messages that are already there: edit, delete, react, pass on
 * and pin. The functions work on a room and message that were found beforehand, and check the
 * person's rights by the kind of room before they change anything. Changes to a message go through
 * `patchMessage` and are then announced, while copies go through `post`. Passing on looks first
 * for copies with the same client id, so a repeated request doesn't post twice.
 */
import { randomUUID } from "node:crypto";
import { refuse, type Service, textOf } from "../context";
import { stickersOf } from "../stickers";
import { clientIdOf, compose, type Draft, entitiesOf, findSent, mentionsFor } from "./composing";
import { nameOf, profileOf } from "./people";
import {
  audienceOf,
  eraseMessage,
  type Found,
  patchMessage,
  post,
  requireWriter,
  tellChanged,
} from "./posting";
import {
  type KeptMessage,
  type KeptReaction,
  managesChannel,
  messagesOf,
  type Room,
  readableRoom,
  rightsIn,
  rooms,
} from "./rooms";
import { wantedTranslations } from "./translating";

/**
 * 86,400,000 ms, counted from the creation of the post; an edit doesn't start the day anew.
 */
const WALL_EDIT_MS = 24 * 3_600_000;
const LONGEST_REACTION = 16;
/** Leaves room for the suffix that `forward` adds for each further message. */
const LONGEST_CLIENT_ID = 48;

type Body = Record<string, unknown>;

/**
 * In a channel any manager may edit, whoever wrote the post; elsewhere only the sender may. Polls
 * stay as they are because votes have been given for their wording.
 */
function requireEditor(service: Service, room: Room, message: KeptMessage, userId: string): void {
  if (room.kind === "channel" ? !managesChannel(room, userId) : message.sender_id !== userId) {
    refuse(403, "Изменить можно только своё сообщение");
  }
  if (message.poll) refuse(400, "Опрос нельзя изменить");
  if (room.kind === "wall" && Date.now() - Date.parse(message.created_at) > WALL_EDIT_MS) {
    refuse(403, "Пост на Стене можно изменить в течение суток");
  }
  // a banned author must not write by editing old posts
  if (room.kind === "wall") requireWriter(service, room, userId);
}

export function editMessage(service: Service, found: Found, userId: string, body: Body): Found {
  const { room, message } = found;
  requireEditor(service, room, message, userId);
  let changes: Partial<KeptMessage>;
  // The body is narrowed to two fields, and only the cipher is taken from the result, so an edit
  // can't touch the reply or the file. `content` is passed on just so that `compose` refuses
  // readable text.
  if (room.kind === "secret") {
    changes = {
      cipher: compose(service, room, userId, { cipher: body.cipher, content: body.content }).cipher,
    };
  } else {
    const content = typeof body.content === "string" ? body.content : "";
    // A file may lose its caption, but a message without `file_url` can't be emptied by an edit.
    if (!content.trim() && !message.file_url) refuse(400, "Пустое сообщение не отправить");
    // Entities and mentions hold offsets into the text, so they are worked out again with it; the
    // old ones would point at the wrong letters.
    changes = {
      content: content.trim() ? content : null,
      entities: entitiesOf(service, body, content),
      mentions: mentionsFor(service, room, content),
      translations: wantedTranslations(service, room, userId, content),
    };
  }
  const changed = patchMessage(service, found, { ...changes, is_edited: true });
  tellChanged(service, room);
  return changed;
}

/**
 * The order matters: in a channel being the author isn't enough, one has to manage it. Elsewhere
 * authors may always delete their own, then admins decide on the Wall and the "delete" right in
 * other rooms.
 */
function mayDeleteForAll(service: Service, { room, message }: Found, userId: string): boolean {
  if (room.kind === "channel") return managesChannel(room, userId);
  if (message.sender_id === userId) return true;
  if (room.kind === "wall") return profileOf(service, userId)?.is_admin === true;
  return rightsIn(room, userId).includes("delete");
}

export function removeMessage(service: Service, found: Found, userId: string, scope: unknown): void {
  const { room, message } = found;
  if (scope === "all") {
    if (!mayDeleteForAll(service, found, userId)) refuse(403, "У всех можно удалить только своё сообщение");
    eraseMessage(service, room, message);
    tellChanged(service, room);
  } else {
    // Any other scope hides the message from this person alone, so nobody else is told.
    patchMessage(service, found, { hidden_for: [...(message.hidden_for ?? []), userId] });
    tellChanged(service, room, [userId]);
  }
}

/** A standard emoji is its own key, a custom one is named by its sticker. */
function reactionOf(service: Service, key: string): Omit<KeptReaction, "users"> {
  const id = /^ce:([\w-]+)$/.exec(key)?.[1];
  if (id) {
    const sticker = stickersOf(service).get(id);
    if (!sticker) refuse(404, "Такой реакции больше нет");
    const custom = { id, url: sticker.file_url, ...(sticker.repaint && { repaint: true }) };
    return { key, emoji: sticker.emoji || "🙂", custom };
  }
  // The length counts UTF-16 units, not visible signs: a family of four joined people is one emoji
  // but takes 11 units, which fits into 16.
  if (key.length > LONGEST_REACTION || !/\p{Extended_Pictographic}/u.test(key)) {
    refuse(400, "Реакция — это один эмодзи");
  }
  return { key, emoji: key };
}

/** Adds a reaction or takes it back; without `put` it changes to the other. */
export function react(
  service: Service,
  found: Found,
  userId: string,
  key: string,
  put?: boolean,
): KeptReaction[] {
  const { room, message } = found;
  if (room.kind === "channel" && !Object.hasOwn(room.members, userId)) {
    refuse(403, "Подпишитесь, чтобы реагировать");
  }
  const before = message.reactions ?? [];
  const known = before.find((reaction) => reaction.key === key);
  const isOn = known?.users.includes(userId) ?? false;
  // With `put` given, a request sent twice has the same result as one: the second finds the wished
  // state and returns without patching or pushing.
  const wanted = put ?? !isOn;
  if (wanted === isOn) return before;
  let reactions: KeptReaction[];
  // Without a known reaction `wanted` can only be true here. Joining a known one skips
  // `reactionOf`, so a custom reaction can still be joined after its sticker is gone.
  if (!known) reactions = [...before, { ...reactionOf(service, key), users: [userId] }];
  else {
    const users = wanted ? [...known.users, userId] : known.users.filter((id) => id !== userId);
    // When the last person takes a reaction back, its entry goes too, so no reaction with a count
    // of 0 is kept.
    reactions = before
      .map((reaction) => (reaction === known ? { ...known, users } : reaction))
      .filter((reaction) => reaction.users.length > 0);
  }
  patchMessage(service, found, { reactions });
  // Sends the full list and not the difference. `key` goes along only for custom reactions, since
  // for a standard emoji it equals `emoji`.
  service.push(audienceOf(service, room), {
    type: "reaction",
    chat_id: room.id,
    message_id: message.id,
    reactions: reactions.map(({ emoji, key, custom, users }) => ({
      emoji,
      ...(custom && { key, custom }),
      count: users.length,
      users,
    })),
  });
  return reactions;
}

/**
 * A field that isn't named here stays behind, among them reactions, replies, mentions, client ids
 * and polls. A new field of `KeptMessage` has to be added to travel with copies.
 */
const COPIED = [
  ..."content entities file_url file_name file_size file_width file_height file_preview poster_url".split(
    " ",
  ),
  ..."download_only voice_url voice_duration spoken voice_transcript transcript_status video_url".split(" "),
  ..."video_duration video_mirror video_flip video_poster sticker sound geo_lat geo_lng".split(" "),
] as Array<keyof KeptMessage>;

/** What of a message goes along when it is passed on. */
export function contentOf(message: KeptMessage): Draft {
  // Leaves out null and undefined but keeps false and 0, such as a latitude on the equator.
  return Object.fromEntries(COPIED.flatMap((key) => (message[key] == null ? [] : [[key, message[key]]])));
}

/** A channel as it is named above a post that was forwarded from it. */
const channelRefOf = ({ id, name = "", avatar_url = null }: Room) => ({ id, name, avatar_url });

/** Copies a channel's post to the Wall: an album whole, a poll without its votes. Returns the first post. */
export function repost(service: Service, userId: string, { room, message }: Found, wall: Room, body: Body) {
  const client_id = clientIdOf(service, body)?.slice(0, LONGEST_CLIENT_ID);
  // Looked up before the right to write is checked, so a repeated request still gets its post if
  // that right has been lost meanwhile.
  const sent = findSent(service, wall, userId, { client_id });
  if (sent) return sent;
  requireWriter(service, wall, userId);
  const { album_id, sender_id } = message;
  const isTogether = (other: KeptMessage) =>
    other.album_id === album_id && other.sender_id === sender_id && !other.deleted;
  const album = album_id ? messagesOf(service, room).filter(isTogether) : [message];
  // An album of which one post is left becomes a single post. Otherwise the copies share a new id,
  // which keeps them apart from the original album.
  const copiedAlbum = album.length > 1 ? randomUUID() : null;
  const copies = album.map((source, at) =>
    post(service, wall, userId, {
      // by this id a repeated request finds the copy and makes no second one
      ...(at === 0 && { client_id }),
      ...contentOf(source),
      ...(source.poll && { poll: { ...source.poll, votes: {} } }),
      album_id: copiedAlbum,
      forwarded_chat: channelRefOf(room),
      wall_safe: body.wall_safe === true,
    }),
  );
  return copies[0]!;
}

/**
 * Forwards messages in the given order and names their first authors. A repeated request with the same `client_id` gets
 * the copies that the first one made.
 */
export function forward(service: Service, userId: string, sources: Found[], body: Body): Found[] {
  const target = readableRoom(service, userId, textOf(body, "chat_id"));
  const clientId = clientIdOf(service, body)?.slice(0, LONGEST_CLIENT_ID);
  // For the client id "abc" three messages get "abc", "abc/1" and "abc/2". Without one all stay
  // undefined, and repeats aren't recognised.
  const idOf = (at: number) => (clientId && at > 0 ? `${clientId}/${at}` : clientId);
  // A single copy found is enough to treat the request as done: what is found is returned and
  // nothing more is posted.
  const sent = sources.flatMap((_, at) => findSent(service, target, userId, { client_id: idOf(at) }) ?? []);
  if (sent.length > 0) return sent.map((message) => ({ room: target, message }));
  requireWriter(service, target, userId);
  if (target.kind === "secret" || sources.some(({ room }) => room.kind === "secret")) {
    refuse(400, "Секретные чаты не участвуют в пересылке");
  }
  const albums = new Map<string, string>();
  return sources.map(({ room, message }, at) => {
    const album = message.album_id;
    // Messages of one source album share one new id. A UUID has 36 characters, so cutting there
    // drops the time added by an earlier forwarding, and the id doesn't grow each time.
    if (album && !albums.has(album)) albums.set(album, `${album.slice(0, 36)}-${service.now()}`);
    // A channel's post names the channel and not the person who wrote it. Elsewhere an origin that
    // the message already carries wins over its sender, so the first author survives a chain of
    // forwardings.
    const source: Draft =
      room.kind === "channel"
        ? { forwarded_chat: channelRefOf(room) }
        : message.forwarded_chat
          ? { forwarded_chat: message.forwarded_chat }
          : {
              forwarded_from: message.forwarded_from ?? {
                id: message.sender_id,
                username: nameOf(service, message.sender_id),
              },
            };
    // Mentions are worked out for the target room, because other people are there. A message
    // forwarded alone leaves its album.
    const copy = post(service, target, userId, {
      ...contentOf(message),
      ...source,
      ...(clientId && { client_id: idOf(at) }),
      mentions: mentionsFor(service, target, message.content ?? ""),
      album_id: album && sources.length > 1 ? albums.get(album) : null,
    });
    return { room: target, message: copy };
  });
}

/** Puts a message above the chat for everybody in it, or takes it away. */
export function pinMessage(service: Service, { room, message }: Found, userId: string, pin: boolean): Room {
  // Nobody pins on the Wall this way, not even an admin; in a channel its managers do, and in
  // other rooms there is no check here.
  if (room.kind === "wall" || (room.kind === "channel" && !managesChannel(room, userId))) {
    refuse(403, "Здесь закрепляют только админы");
  }
  // Taking away a message that isn't the pinned one leaves the pin alone: with A pinned, a late
  // request to unpin B keeps A.
  const pinned = pin ? message.id : room.pinned === message.id ? null : room.pinned;
  const changed = rooms(service).patch(room.id, { pinned }) ?? room;
  tellChanged(service, changed);
  return changed;
}
