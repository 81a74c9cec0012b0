/*
 * Turns kept rooms and messages into the records that one person receives. Message lists go
 * through messageFor, while chatFor builds a row of the chat list from the last message this
 * person sees, their unread count and their own member entry. openChatFor adds the pinned message
 * to that row, in the same short form that answers use for the message they refer to. Lists of
 * user ids, such as who reacted, voted or looked, become counts and flags for the reader. Read
 * state comes from comparing times as strings, which works because they share one UTC form.
 */
import type {
  Chat,
  LastMessagePreview,
  MessageSender,
  Poll,
  Post,
  ReactionEntry,
  ReplyRef,
} from "@/server/api/records";
import type { Service } from "../context";
import { nameOf, participantsOf, profileOf, senderOf } from "./people";
import { emojiInLine, lineOf } from "./preview";
import {
  isFeed,
  type KeptMessage,
  type KeptPoll,
  type KeptReaction,
  memberOf,
  messagesOf,
  type Room,
  rightsIn,
} from "./rooms";
import { lastSeen, storageKeysOf, unreadOf } from "./sight";

/** The client's chat list translates exactly these texts: others would stay Russian. */
function wordFor(message: KeptMessage): string {
  // The first match wins, so an encrypted message with a file attached is still announced only as
  // encrypted.
  if (message.cipher) return "Зашифрованное сообщение";
  // Compared with null because latitude 0, on the equator, is a valid place.
  if (message.geo_lat != null) return "📍 Геопозиция";
  if (message.sticker) return "Стикер";
  if (message.video_url) return "Видео-сообщение";
  if (message.voice_url) return "Голосовое сообщение";
  return message.file_url ? "Файл" : "Сообщение";
}

/**
 * A location gets its fixed words even if it carries text. For the rest, an empty line falls
 * through to the word for the kind of message.
 */
const previewText = (message: KeptMessage): string =>
  (message.geo_lat == null && lineOf(message)) || wordFor(message);

/** Somebody but its author has read up to here. */
export const isReadByOthers = (room: Room, message: KeptMessage): boolean =>
  Object.entries(room.members).some(
    ([id, member]) => id !== message.sender_id && (member.read_at ?? "") >= message.created_at,
  );

/** The list puts "You: " before one's own messages: an action must not name its author once more. */
const withoutAuthor = ({ action, action_target: target }: KeptMessage): string =>
  action ? [action.emoji, action.verb, target?.username].filter(Boolean).join(" ") : "";

function lastMessageOf(room: Room, message: KeptMessage, userId: string): LastMessagePreview {
  // withoutAuthor gives an empty string for a message without an action, so one's own ordinary
  // messages go on to previewText.
  const text = (message.sender_id === userId && withoutAuthor(message)) || previewText(message);
  const emoji = emojiInLine(message, text);
  return {
    text,
    sender_id: message.sender_id,
    read: isReadByOthers(room, message),
    ...(message.cipher && { cipher: message.cipher }),
    ...(emoji.length > 0 && { emoji }),
    created_at: message.created_at,
  };
}

export function replyRefOf(service: Service, room: Room, id: string, quote?: string): ReplyRef {
  const message = messagesOf(service, room).get(id);
  // a deleted message must not live on in the answers to it
  const isThere = message !== undefined && !message.deleted;
  // The id stays even if the message is gone, so the answer still shows that it was one. Name and
  // quote are dropped and the preview becomes the neutral word.
  return {
    id,
    sender_username: isThere ? nameOf(service, message.sender_id) : "",
    preview: isThere ? previewText(message) : "Сообщение",
    ...(quote && isThere && { quote }),
  };
}

/**
 * Users ["a", "b"] read by "b" become count 2 and mine true. Without a reader the id is empty, and
 * mine is false.
 */
export const reactionsFor = (reactions: KeptReaction[] = [], userId: string): ReactionEntry[] =>
  reactions.map(({ key, emoji, custom, users }) => ({
    emoji,
    ...(custom && { key, custom }),
    count: users.length,
    mine: users.includes(userId),
  }));

/**
 * With votes {a: "1", b: "1", c: "2"}, reader a gets voted ["1"], the counts 2 and 1, and total 3.
 * Reader d, who has neither voted nor written the poll, gets total 3 without counts per option.
 */
export function pollFor(poll: KeptPoll, authorId: string, userId: string): Poll {
  // The own-property check keeps a name inherited from Object.prototype from passing for a vote.
  const own = Object.hasOwn(poll.votes, userId) ? poll.votes[userId] : undefined;
  const results = own !== undefined || authorId === userId;
  const votes = Object.values(poll.votes);
  return {
    options: poll.options.map((option) => ({
      ...option,
      ...(results && { votes: votes.filter((vote) => vote === option.id).length }),
    })),
    voted: own === undefined ? [] : [own],
    anonymous: poll.anonymous,
    results,
    total: votes.length,
  };
}

/** The message as one person gets it; without a person, as everybody gets it the moment it arrives. */
export function messageFor(service: Service, room: Room, message: KeptMessage, userId = ""): Post {
  // Fields named here stay out of `rest`, which is sent as it is. A new private field of
  // KeptMessage reaches clients unless it is taken out here too.
  const {
    hidden_for: _hidden,
    changed_at: _changed,
    deleted: _deleted,
    spoken: _spoken,
    client_id,
    effect_seen_by,
    viewed_by,
    poll,
    reactions,
    reply_to,
    ...rest
  } = message;
  const keys = service.files.omitsSigned ? [] : storageKeysOf(message);
  const isOwn = message.sender_id === userId;
  // `rest` comes first so that the computed fields below replace kept ones of the same name. For
  // an author, is_read means that some other member has read the message; for anybody else, that
  // their own read_at has reached it.
  return {
    ...rest,
    ...(isOwn && client_id && { client_id }),
    // a line of the service itself has no sender
    ...(message.sender_id && { sender: senderOf(service, message.sender_id) }),
    reply_to: reply_to ? replyRefOf(service, room, reply_to.id, reply_to.quote) : null,
    reactions: reactionsFor(reactions, userId),
    read_by: message.read_by ?? [],
    is_read: isOwn
      ? isReadByOthers(room, message)
      : (memberOf(room, userId).read_at ?? "") >= message.created_at,
    ...(message.effect && { effect_seen: isOwn || (effect_seen_by?.includes(userId) ?? false) }),
    ...(keys.length > 0 && {
      signed: Object.fromEntries(keys.map((key) => [key, service.signMedia(key)])),
    }),
    ...(poll && { poll: pollFor(poll, message.sender_id, userId) }),
    ...(isFeed(room) && {
      views_count: viewed_by?.length ?? 0,
      comments_count: message.comments_count ?? 0,
    }),
  };
}

/** The message's author with the sound that they chose: it plays at those who get the message. */
export function senderWithSound(service: Service, userId: string): MessageSender {
  return { ...senderOf(service, userId), notify_sound: profileOf(service, userId)?.notify_sound ?? null };
}

/** The chat as this person's list shows it. */
export function chatFor(service: Service, room: Room, userId: string): Chat {
  // Somebody who isn't a member gets an empty entry here, hence the defaults below: not muted, not
  // pinned, no wallpaper of their own.
  const member = memberOf(room, userId);
  const last = lastSeen(service, room, userId);
  const unread = unreadOf(service, room, userId);
  // Muted without an end lasts until it is switched off. Once muted_until has passed, the chat
  // counts as unmuted although the member entry still says muted.
  const isMuted =
    member.muted === true && (!member.muted_until || Date.parse(member.muted_until) > Date.now());
  // The rights are copied into a new array because rightsIn may return the shared GROUP_RIGHTS
  // itself.
  return {
    id: room.id,
    kind: room.kind,
    is_group: room.kind === "group",
    name: room.name ?? "",
    avatar_url: room.avatar_url ?? null,
    participants: participantsOf(service, room),
    creator: room.creator ?? null,
    last_message: last ? lastMessageOf(room, last, userId) : null,
    last_message_at: last?.created_at ?? null,
    created_at: room.created_at,
    updated_at: room.updated_at,
    unread_count: unread.count,
    unread_mention: unread.mention,
    pinned_at: member.pinned_at ?? null,
    muted: isMuted,
    muted_until: isMuted ? (member.muted_until ?? null) : null,
    notify_sound: room.notify_sound ?? null,
    pending_for: room.pending_for ?? null,
    wallpaper: room.wallpaper ?? null,
    my_wallpaper: member.wallpaper ?? null,
    ...(room.kind === "group" && { my_rights: [...rightsIn(room, userId)], pet_limit: room.pet_limit ?? 3 }),
    ...(room.secret && { secret: room.secret }),
    ...(room.kind === "channel" && { subscribers_count: Object.keys(room.members).length }),
  };
}

/** The single chat also names its pinned message. */
export function openChatFor(service: Service, room: Room, userId: string): Chat {
  // A pinned id whose message is missing or deleted gives null, not the placeholder that
  // replyRefOf would make of it.
  const pinned = room.pinned ? messagesOf(service, room).get(room.pinned) : undefined;
  return {
    ...chatFor(service, room, userId),
    pinned_message: pinned && !pinned.deleted ? replyRefOf(service, room, pinned.id) : null,
  };
}
