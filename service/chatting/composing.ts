/*
 * Turns the loose body of a client's request into a draft of a message for one room. `compose`
 * leads the way: it reads the reply and the client id, then takes a short path for secret rooms or
 * collects text, entities, mentions and attachments for the others. Parts that can't be accepted
 * either stop everything through `refuse` or are quietly left out, depending on the part. Nothing
 * the client says about a file, sticker or person is taken over without looking it up in the
 * service. Storing the draft is left to the caller.
 */
import { randomUUID } from "node:crypto";
import type { EffectKind, TextEntity } from "@/server/api/records";
import { offeredActions } from "../actions";
import { refuse, type Service, textOf } from "../context";
import { keyOf } from "../files";
import { accountsOf } from "../profiles";
import { soundOf } from "../resources/sounds";
import { offeredSticker, stickersOf } from "../stickers";
import { nameOf } from "./people";
import { isFeed, type KeptMessage, type KeptPoll, memberIds, messagesOf, othersIn, type Room } from "./rooms";
import { sightOf } from "./sight";
import { wantedTranslations } from "./translating";

type Body = Record<string, unknown>;
/** What a sender decides about a message; the rest is the service's. */
export type Draft = Omit<Partial<KeptMessage>, "id" | "chat" | "sender_id" | "created_at" | "changed_at">;

const EFFECTS: readonly string[] = ["burst", "rain", "scream", "rage"] satisfies EffectKind[];
const ENTITY_TYPES = new Set(
  "bold italic underline strike code pre spoiler zalgo scramble custom_emoji".split(" "),
);
const QUOTE_LENGTH = 1000;
const CLIENT_ID_LENGTH = 64;
const POLL_OPTIONS = { min: 2, max: 10, length: 100 };

/**
 * Numeric strings are accepted too. The NaN stands in for a missing value or null, because
 * `Number(null)` would make it 0, a real coordinate.
 */
export const numberIn = (body: Body, key: string): number | null => {
  const value = Number(body[key] ?? Number.NaN);
  return Number.isFinite(value) ? value : null;
};
/** Flags come as true or, from older forms, as "1". */
const isSet = (body: Body, key: string): boolean => body[key] === true || body[key] === "1";

/**
 * A stored file that the sender may see. Anything else would bring foreign pages into other people's chats,
 * or open somebody's file to whoever guesses its key.
 */
export function fileIn(service: Service, userId: string, body: Body, field: string): string | null {
  // A missing field gives null, but a field that names an unsuitable file refuses the whole
  // message.
  const address = textOf(body, field);
  if (!address) return null;
  const key = /^(s3:\/\/|\/media\/)/.test(address) ? keyOf(address) : null;
  const file = key ? service.files.get(key) : undefined;
  if (!file || !(file.open || service.files.maySee(userId, file.id)))
    refuse(400, "Этот файл нельзя отправить");
  // a track names its folder too; all else goes by the plain key
  return address.replace("s3://messages/", "s3://");
}

/**
 * Faulty entries are dropped one by one and the message still goes out; null means that none is
 * left.
 */
export function entitiesOf(service: Service, body: Body, text: string): TextEntity[] | null {
  if (!Array.isArray(body.entities)) return null;
  const entities = (body.entities as unknown[]).flatMap((entry): TextEntity[] => {
    const { type, offset, length, emoji_id } = (entry ?? {}) as Partial<TextEntity>;
    if (typeof type !== "string" || !ENTITY_TYPES.has(type)) return [];
    if (!Number.isInteger(offset) || !Number.isInteger(length)) return [];
    // Offsets count UTF-16 units, as `length` does. In "hello" offset 3 with length 2 ends at 5
    // and stays, while length 3 would end at 6 and is dropped.
    if (offset! < 0 || length! <= 0 || offset! + length! > text.length) return [];
    const range = { type, offset: offset!, length: length! };
    if (type !== "custom_emoji") return [range];
    // the picture comes from the sticker itself: a sender could name any address
    const sticker = stickersOf(service).get(String(emoji_id));
    if (!sticker) return [];
    const { id, file_url: url, pack, repaint = false } = sticker;
    return [{ ...range, emoji_id: id, url, pack, repaint }];
  });
  return entities.length > 0 ? entities : null;
}

/** Web addresses may contain "@" without naming anybody: https://example.org/@anna */
const ADDRESS = /(?:https?:\/\/|www\.)[^\s<>"']+/gi;
/**
 * The default covers the places before the first and after the last character, where indexing
 * gives undefined: the edge of the text counts as no letter.
 */
const isLetter = (character = ""): boolean => /[\p{L}\p{N}_]/u.test(character);

/** "@name" of somebody who is there; of names that begin alike the longest counts. */
function mentionsIn(
  text: string,
  people: Array<{ id: string; username: string }>,
): Array<{ offset: number; length: number; id: string }> {
  const byLength = people
    .filter(({ username }) => username !== "")
    .sort((a, b) => b.username.length - a.username.length);
  const addresses = Array.from(text.matchAll(ADDRESS), ({ 0: { length }, index }) => [index, index + length]);
  const mentions = [];
  for (let at = text.indexOf("@"); at >= 0; at = text.indexOf("@", at + 1)) {
    // A letter before the "@" means something like a mail address, not a mention.
    if (isLetter(text[at - 1]) || addresses.some(([start, end]) => at >= start! && at < end!)) continue;
    const person = byLength.find(({ username }) => {
      const end = at + 1 + username.length;
      return text.slice(at + 1, end).toLowerCase() === username.toLowerCase() && !isLetter(text[end]);
    });
    if (person) mentions.push({ offset: at, length: person.username.length + 1, id: person.id });
  }
  return mentions;
}

export function mentionsFor(service: Service, room: Room, text: string): KeptMessage["mentions"] {
  // Spares the walk through all accounts, which a feed would need, for text that can't mention
  // anybody.
  if (!text.includes("@")) return [];
  const ids = isFeed(room)
    ? accountsOf(service)
        .all()
        .map(({ id }) => id)
    : memberIds(room);
  return mentionsIn(
    text,
    ids.map((id) => ({ id, username: nameOf(service, id) })),
  );
}

function pollOf(body: Body): KeptPoll | undefined {
  const poll = body.poll as { options?: unknown; anonymous?: unknown } | undefined;
  if (!poll) return undefined;
  // Options are trimmed and cut before they are compared, so two long ones that differ only after
  // the 100th character count as the same. Those beyond the tenth are dropped without an error.
  const options = (Array.isArray(poll.options) ? poll.options : [])
    .filter((option): option is string => typeof option === "string")
    .map((option) => option.trim().slice(0, POLL_OPTIONS.length))
    .filter((option) => option !== "")
    .slice(0, POLL_OPTIONS.max);
  // Counts different options, ignoring case: "Yes" and "yes" alone are refused. With "no" added
  // the poll passes, and all three options stay in it.
  if (new Set(options.map((option) => option.toLowerCase())).size < POLL_OPTIONS.min) {
    refuse(400, "Опросу нужны хотя бы два разных варианта");
  }
  return {
    options: options.map((text) => ({ id: randomUUID(), text })),
    anonymous: poll.anonymous !== false,
    votes: {},
  };
}

/**
 * Sets only the fields of attachments that were really sent. `compose` spreads the result over its
 * own fields, so what is set here wins.
 */
function attachmentsOf(service: Service, room: Room, userId: string, body: Body): Draft {
  const draft: Draft = {};
  const media = (field: string) => fileIn(service, userId, body, field);
  const file = media("file_url");
  if (file) {
    // The details are read only together with a file. The preview has to be an image inside a data
    // address; any other address would make readers load something from elsewhere, so it becomes
    // null.
    Object.assign(draft, {
      file_url: file,
      file_name: textOf(body, "file_name") || null,
      file_size: numberIn(body, "file_size"),
      file_width: numberIn(body, "file_width"),
      file_height: numberIn(body, "file_height"),
      file_preview: /^data:image\//.test(textOf(body, "file_preview")) ? textOf(body, "file_preview") : null,
      poster_url: media("poster_url"),
      album_id: textOf(body, "album_id") || null,
      download_only: isSet(body, "download_only"),
    } satisfies Draft);
  }
  const voice = media("voice_url");
  if (voice) Object.assign(draft, { voice_url: voice, voice_duration: numberIn(body, "voice_duration") });
  const video = media("video_url");
  if (video) {
    Object.assign(draft, {
      video_url: video,
      video_duration: numberIn(body, "video_duration"),
      video_mirror: isSet(body, "video_mirror"),
      video_flip: isSet(body, "video_flip"),
    } satisfies Draft);
  }
  const latitude = numberIn(body, "geo_lat");
  const longitude = numberIn(body, "geo_lng");
  // Compared with null because 0 is a valid coordinate. One number without the other is ignored.
  if (latitude !== null && longitude !== null) {
    if (Math.abs(latitude) > 90 || Math.abs(longitude) > 180) refuse(400, "Такого места нет на карте");
    Object.assign(draft, { geo_lat: latitude, geo_lng: longitude });
  }
  if (textOf(body, "sticker_id")) {
    // A missing sticker stops the message, whereas a missing sound below is just left out.
    const sticker = offeredSticker(service, userId, textOf(body, "sticker_id"));
    if (!sticker) refuse(404, "Такого стикера больше нет");
    draft.sticker = { id: sticker.id, file_url: sticker.file_url, emoji: sticker.emoji ?? "" };
  }
  if (textOf(body, "sound_id")) {
    const sound = soundOf(service, textOf(body, "sound_id"));
    if (sound) draft.sound = { id: sound.id, url: sound.url, name: sound.name };
  }
  // Comes last and brings its own `content`, which replaces the text that the client sent.
  if (textOf(body, "action_id")) Object.assign(draft, actionOf(service, room, userId, body));
  return draft;
}

function actionOf(service: Service, room: Room, userId: string, body: Body): Draft {
  const wanted = textOf(body, "action_id");
  // Searches only what this person is offered, so an inactive action, or an adult one that isn't
  // allowed to them, counts as gone.
  const action = offeredActions(service, userId).find(({ id }) => id === wanted);
  if (!action) refuse(404, "Такого действия больше нет");
  // between two people it is clear who is meant
  const targetId = textOf(body, "target_id") || (room.kind === "direct" ? othersIn(room, userId)[0] : "");
  // A solo action has no target, and somebody who isn't a member of the room is dropped without an
  // error.
  const target =
    !action.solo && targetId && Object.hasOwn(room.members, targetId)
      ? { id: targetId, username: nameOf(service, targetId) }
      : null;
  return {
    action,
    action_target: target,
    // names the sender: forwarded without the name, the action would seem to be the forwarder's own
    content: [action.emoji, nameOf(service, userId), action.verb, target?.username].filter(Boolean).join(" "),
  };
}

function replyOf(service: Service, room: Room, userId: string, body: Body): KeptMessage["reply_to"] {
  const id = textOf(body, "reply_to_id");
  // Such an id isn't looked up but refused, so the reply isn't lost silently as it would be with a
  // deleted message.
  if (id.startsWith("pending-")) refuse(400, "This message isn't sent yet");
  const target = id ? messagesOf(service, room).get(id) : undefined;
  // deleted while the answer was being written: the answer still goes out
  if (!target || !sightOf(service, room, userId)(target)) return null;
  return {
    id,
    ...(textOf(body, "reply_quote") && { quote: textOf(body, "reply_quote").slice(0, QUOTE_LENGTH) }),
  };
}

/**
 * An empty id becomes undefined, so messages without one are never taken for repeats of each
 * other. Storing and searching both cut through here, which keeps long ids comparable.
 */
export const clientIdOf = ({ settings }: Service, body: Body): string | undefined =>
  settings.ignoresClientId ? undefined : textOf(body, "client_id").slice(0, CLIENT_ID_LENGTH) || undefined;

/** The message that this person has sent already: another try of it is answered with the first. */
export function findSent(service: Service, room: Room, userId: string, body: Body): KeptMessage | undefined {
  const clientId = clientIdOf(service, body);
  if (!clientId) return undefined;
  const sees = sightOf(service, room, userId);
  // Clients choose these ids themselves, so the same one from another sender is no repeat.
  return messagesOf(service, room).find(
    (message) => message.client_id === clientId && message.sender_id === userId && sees(message),
  );
}

/** Reads what a client wants to send into this chat, or says why it can't be sent. */
export function compose(service: Service, room: Room, userId: string, body: Body): Draft {
  const reply_to = replyOf(service, room, userId, body);
  const client_id = clientIdOf(service, body);
  if (room.kind === "secret") {
    const cipher = textOf(body, "cipher");
    // Readable text next to the cipher is refused, not dropped, so the client learns of it. Other
    // fields, such as a sticker or a poll, are ignored in a secret room.
    if (!cipher || textOf(body, "content"))
      refuse(400, "В секретный чат уходят только зашифрованные сообщения");
    return {
      client_id,
      cipher,
      reply_to,
      file_url: fileIn(service, userId, body, "file_url"),
      file_size: numberIn(body, "file_size"),
    };
  }
  const content = textOf(body, "content");
  // The text is kept untrimmed because the entities and mentions count their offsets in it. Text
  // of blanks alone becomes null.
  const draft: Draft = {
    client_id,
    content: content.trim() ? content : null,
    entities: entitiesOf(service, body, content),
    mentions: mentionsFor(service, room, content),
    translations: wantedTranslations(service, room, userId, content),
    reply_to,
    ...attachmentsOf(service, room, userId, body),
    ...(EFFECTS.includes(textOf(body, "effect")) && { effect: textOf(body, "effect") as EffectKind }),
    ...(body.silent === true && { silent: true }),
  };
  // Elsewhere a poll in the body is ignored without an error.
  if (isFeed(room)) {
    const poll = pollOf(body);
    if (poll) draft.poll = poll;
  }
  if (room.kind === "wall") draft.wall_safe = isSet(body, "wall_safe");
  const { file_url, voice_url, video_url, sticker, sound, geo_lat } = draft;
  // A latitude of 0 still counts as a place, hence the comparison with null. An action passes
  // through the `content` it has set.
  if (!draft.content && !(file_url || voice_url || video_url || sticker || sound) && geo_lat == null) {
    refuse(400, "Пустое сообщение не отправить");
  }
  // Reached when a poll comes with an attachment but no text; a poll with neither has already been
  // refused as empty.
  if (draft.poll && !draft.content) refuse(400, "У опроса нет вопроса");
  return draft;
}
