/*
 * Checks the decisions behind live events by calling the functions directly with plain objects, so
 * no case passes through the socket table. The builders `written`, `news` and `listener` give a
 * complete default that leads to an alert, and a case overrides just the fields it is about. The
 * tests follow an event's way: reading the frame, choosing alert, sound and effect, then updating
 * the chat list. Functions that change a chat are also checked for giving back the same object
 * when nothing changes.
 */
import { describe, expect, it } from "vitest";
import type { Chat, Message } from "@/server/api/records";
import * as frames from "./frames";
import type { Fields } from "./kinds";
import { withOwnReading, withPresence, withReadMark } from "./list-changes";
import { alertFor, burstOf, type Listener, RECEIVE_SOUND } from "./new-message";
import { petText } from "./toasts";

/**
 * What `mediaUrl` is expected to put before a `/media` path; the expected avatars and sounds are
 * built with it.
 */
const ORIGIN = "https://cdn1.ovk.invalid";
const sound = (url: string) => ({ id: "s", name: "s", url });
const boris = { id: "boris", username: "boris", avatar_url: "/media/boris.png" };
const written = (fields: Partial<Message> = {}): Message => ({
  id: "m",
  chat: "c",
  created_at: "2026-01-01T00:00:00.000Z",
  sender: boris,
  content: "hi",
  ...fields,
});
/**
 * A null `message` stays null and stands for a change of the chat alone, while `{}` gives the
 * default message. `senderId` is set apart from `message.sender`, so a case that changes the one
 * has to care for the other.
 */
const news = (
  message: Partial<Message> | null = {},
  fields: Partial<frames.NewMessage> = {},
): frames.NewMessage => ({
  message: message && written(message),
  chatId: "c",
  senderId: "boris",
  ...fields,
});
/**
 * Nothing here holds an alert back, so when a case expects null, its own override is the cause.
 */
const listener = (fields: Partial<Listener> = {}): Listener => ({
  ownId: "anna",
  chat: { id: "c", kind: "direct" },
  isMuted: false,
  isWatching: false,
  wantsSilence: false,
  ...fields,
});
const group: Chat = { id: "c", kind: "group", is_group: true, name: "Дача" };
/**
 * `is_group` is true here as well, so this chat comes out right only if the channel check goes
 * before the group check.
 */
const channel: Chat = { id: "c", kind: "channel", is_group: true, name: "News", avatar_url: "/media/n.png" };

describe("who is told of a message", () => {
  // Each row trips one condition of the early return in `alertFor`; a missing sender counts as the
  // service itself.
  it.each<[string, frames.NewMessage, Partial<Listener>]>([
    ["its author on another device", news({}, { senderId: "anna" }), {}],
    ["somebody who looks at the chat", news(), { isWatching: true }],
    ["somebody who muted the chat", news(), { isMuted: true }],
    ["anybody when only the chat changed", news(null), {}],
    ["anybody when the service itself wrote", news({}, { senderId: null }), {}],
  ])("is not %s", (_, message, fields) => {
    expect(alertFor(message, listener(fields))).toBeNull();
  });

  // Expected objects list only the fields that matter to the row. The spoiler covers 7 characters
  // from offset 4, "убил он", and its space stays visible. The long text is cut after the name is
  // put before it: "boris: " takes 7 of the 150 characters, which leaves 143. The sticker's
  // content is a single space, which is trimmed away so that the word for a sticker is used.
  it.each<[string, frames.NewMessage, Partial<Listener>, object]>([
    ["a person", news(), {}, { title: "boris", body: "hi", avatar: `${ORIGIN}/media/boris.png` }],
    ["a chat that isn't in the list yet", news(), { chat: undefined }, { title: "boris", body: "hi" }],
    ["a group", news(), { chat: group }, { title: "Дача", body: "boris: hi" }],
    [
      "a channel that calls itself a group",
      news(),
      { chat: channel },
      { title: "News", body: "hi", avatar: `${ORIGIN}/media/n.png` },
    ],
    [
      "a channel that only the frame knows",
      news({}, { chatKind: "channel", chatName: "Fresh" }),
      { chat: undefined },
      { title: "Fresh", avatar: `${ORIGIN}/media/boris.png` },
    ],
    ["a sticker", news({ content: " ", sticker: { id: "s", file_url: "/s" } }), {}, { body: "Стикер" }],
    ["a round video", news({ content: null, video_url: "/v" }), {}, { body: "Видео-сообщение" }],
    ["a voice message", news({ content: null, voice_url: "/v" }), {}, { body: "Голосовое сообщение" }],
    ["a place", news({ content: null, geo_lat: 55 }), {}, { body: "📍 Геопозиция" }],
    [
      "a spoiler",
      news({ content: "Это убил он", entities: [{ type: "spoiler", offset: 4, length: 7 }] }),
      {},
      { body: "Это ░░░░ ░░" },
    ],
    ["a file", news({ content: null, file_url: "/f" }), {}, { body: "Файл" }],
    ["an encrypted message", news({ content: null, cipher: "x" }), {}, { body: "Новое сообщение" }],
    [
      "a long text in a group",
      news({ content: "я".repeat(200) }),
      { chat: group },
      { body: `boris: ${"я".repeat(143)}` },
    ],
  ])("reads well for %s", (_, message, fields, expected) => {
    expect(alertFor(message, listener(fields))).toMatchObject(expected);
  });
});

// `silent` and `sound` are separate answers: a user who wants silence gets a silent notification,
// yet a sound sent with the message still plays. A message that is itself silent overrules even
// that. Otherwise the order is the chat's sound, the sender's, then the usual one.
it.each<[string, Partial<Message>, Partial<Listener>, boolean, string | null]>([
  ["the usual sound", {}, {}, false, RECEIVE_SOUND],
  [
    "the sender's sound",
    { sender: { ...boris, notify_sound: sound("/media/b.mp3") } },
    {},
    false,
    "/media/b.mp3",
  ],
  [
    "the group's sound before the sender's",
    { sender: { ...boris, notify_sound: sound("/media/b.mp3") } },
    { chat: { ...group, notify_sound: sound("/media/g.mp3") } },
    false,
    "/media/g.mp3",
  ],
  [
    "nothing for a silent message, not even its own",
    { silent: true, sound: sound("/media/m.mp3") },
    {},
    true,
    null,
  ],
  ["nothing for who wants silence", {}, { wantsSilence: true }, true, null],
  [
    "the message's own sound even then",
    { sound: sound("/media/m.mp3") },
    { wantsSilence: true },
    true,
    "/media/m.mp3",
  ],
])("plays %s", (_, message, fields, silent, played) => {
  // The usual sound is expected as it stands, without the origin, and null passes through
  // unchanged.
  const url = played?.startsWith("/media") ? ORIGIN + played : played;
  expect(alertFor(news(message), listener(fields))).toMatchObject({ silent, sound: url });
});

it("reads a frame with and without data", () => {
  // There is no `chat_id` here, so the expected "c" comes from the message's own `chat`.
  const fields = { message: written(), chat_kind: "channel", chat_name: "News", chat_avatar: "/a" };
  const expected = {
    chatId: "c",
    senderId: "boris",
    chatKind: "channel",
    chatName: "News",
    chatAvatar: "/a",
  };
  expect(frames.readNewMessage({ type: "new_message", data: fields })).toMatchObject(expected);
  expect(frames.readNewMessage({ type: "new_message", ...fields })).toMatchObject(expected);
  // The fields come from `data` whatever the outer `type` says, and the numeric id 7 becomes the
  // text "7".
  expect(
    frames.readNewMessage({ type: "notification", data: { type: "new_message", chat_id: 7 } }),
  ).toMatchObject({
    message: null,
    chatId: "7",
    senderId: null,
  });
});

// The third column holds fields that a reader must accept, the fourth those for which it must give
// null, which makes the socket listener drop the event. An empty object is whole for a ban, since
// no ban means a lifted one. A null vibe has to be refused explicitly, because `Number(null)` is 0
// and would pass as a score.
it.each<[string, (fields: Fields) => unknown, Fields[], Fields[]]>([
  ["an event about a chat", frames.readChatEvent, [{ chat_id: 7 }], [{}, { chat_id: null }, { chat_id: {} }]],
  [
    "a reaction",
    frames.readReaction,
    [{ chat_id: "c", message_id: "m", reactions: [] }],
    [
      { chat_id: "c", message_id: "m" },
      { chat_id: "c", message_id: "m", reactions: [null] },
      { chat_id: "c", reactions: [] },
    ],
  ],
  ["a removal", frames.readRemoval, [{ chat_id: "c" }], [{ by: "boris" }]],
  [
    "inline results",
    frames.readInlineResults,
    [{ query_id: "q", results: [] }],
    [{ query_id: "q", results: "none" }, { results: [] }],
  ],
  [
    "a receipt",
    frames.readReceipt,
    [{ chat_id: "c", reader_id: "r" }],
    [{ chat_id: "c" }, { reader_id: "r" }],
  ],
  ["presence", frames.readPresence, [{ profile_id: "p" }], [{ online: true }]],
  ["a ban", frames.readWallBan, [{}, { ban: null }, { ban: { until: null } }], [{ ban: "yes" }]],
  [
    "a vibe",
    frames.readVibe,
    [{ vibe: 5 }, { vibe: "5", from: null }],
    [{}, { vibe: null }, { vibe: "much" }],
  ],
  [
    "a pet's walk",
    frames.readPetMove,
    [{ pet: { id: 7 } }, { pet: { id: "rex", chat_id: null }, gone: true }],
    [{}, { pet: "rex" }, { pet: { chat_id: "c" } }],
  ],
  ["a pet", frames.readPetEvent, [{}, { by: { id: "b" }, pet: null }], [{ by: "boris" }, { pet: [] }]],
])("takes %s only whole", (_, read, whole, damaged) => {
  // The JSON names the failing fields, as one row runs through several. Only null or not null is
  // checked here, not what was read.
  for (const fields of whole) expect(read(fields), JSON.stringify(fields)).not.toBeNull();
  for (const fields of damaged) expect(read(fields), JSON.stringify(fields)).toBeNull();
});

// Unlike the other readers, `readNewMessage` doesn't answer null for a broken record: it drops
// just the message, so listeners still learn which chat to refresh.
it("takes a damaged message for a change of its chat", () => {
  for (const message of [5, {}, { ...written(), content: 5 }, { ...written(), entities: [null] }]) {
    expect(frames.readNewMessage({ data: { type: "new_message", chat_id: "c", message } })).toMatchObject({
      message: null,
      chatId: "c",
    });
  }
});

it("plays the effects of others, where there is something to play them with", () => {
  const entities = [{ type: "spoiler", offset: 0, length: 2 }];
  const burst = { effect: "burst" as const, entities };
  expect(burstOf(news(burst), "anna")).toMatchObject({ chat_id: "c", id: "m", effect: "burst", entities });
  // The sender is the user here, and one's own effect is not played by this path.
  expect(burstOf(news(burst), "boris")).toBeNull();
  // Without a sticker file or any text the effect has nothing to work on; the case before passes
  // thanks to the default "hi".
  expect(burstOf(news({ ...burst, content: "" }), "anna")).toBeNull();
  expect(burstOf(news(), "anna")).toBeNull();
});

it("ticks the last message when somebody else has read it", () => {
  const created_at = "2026-01-01T12:00:00.000Z";
  const chat: Chat = { id: "c", last_message: { text: "hi", sender_id: "anna", read: false, created_at } };
  // An empty `read_at` means that the time is unknown, and then the message is ticked without
  // comparing times.
  const read = (chat_id: string, reader_id: string, read_at = "") =>
    withReadMark(chat, { chat_id, reader_id, read_at });
  expect(read("c", "boris").last_message?.read).toBe(true);
  expect(read("c", "boris", "2026-01-01T12:00:01.000Z").last_message?.read).toBe(true);
  // `toBe` asks for the very same object, so an event that changes nothing leaves the chat's
  // identity alone.
  expect(read("c", "boris", "2026-01-01T11:59:59.000Z")).toBe(chat); // written afterwards
  expect(read("c", "anna")).toBe(chat);
  expect(read("d", "boris")).toBe(chat);
});

it("counts nothing in what the user has read on another device", () => {
  const chat: Chat = { id: "c", last_message_at: "2026-01-01T12:00:00.000Z", unread_count: 2 };
  // `withOwnReading` doesn't look at `reader_id`; telling the user's own receipts from others' is
  // up to its caller.
  const read = (read_at: string, chat_id = "c") =>
    withOwnReading(chat, { chat_id, reader_id: "anna", read_at }).unread_count;
  expect(read("2026-01-01T12:00:01.000Z")).toBe(0);
  // The receipt is a second older than the last message, so something unread may remain and the
  // count of 2 stays.
  expect(read("2026-01-01T11:59:59.000Z")).toBe(2);
  expect(read("2026-01-01T12:00:01.000Z", "d")).toBe(2);
});

it("changes only the chats of whoever came or went", () => {
  const chat: Chat = {
    id: "c",
    participants: [
      { ...boris, is_online: false },
      { id: "anna", username: "anna" },
    ],
  };
  expect(withPresence(chat, "boris", true).participants?.[0]?.is_online).toBe(true);
  expect(withPresence(chat, "boris", false)).toBe(chat);
  // Anna has no `is_online`, which counts as offline, so going offline is no change for her.
  expect(withPresence(chat, "anna", false)).toBe(chat);
  expect(withPresence({ id: "channel" }, "boris", true)).toEqual({ id: "channel" });
});

// A pet sent home is told of even without `by`, but feeding without `by`, or by the user, gives
// null. The verb follows the pet's `sex`, and a chat without a name falls back to a general word.
it.each<[frames.PetNotification, string | null]>([
  [
    { by: boris, action: "home", reason: "admin", chat: { name: "Дача" } },
    "boris отправил(а) Рекс домой из «Дача»",
  ],
  [{ action: "home" }, "В «группы» стало меньше мест для питомцев — Рекс вернулся домой"],
  [
    { action: "home", pet: { name: "Мия", sex: "f" }, chat: { name: "Дача" } },
    "В «Дача» стало меньше мест для питомцев — Мия вернулась домой",
  ],
  [{ by: boris, action: "feed" }, "boris покормил(а) питомца — Рекс"],
  [{ by: boris, action: "stroke", pet: null }, "boris погладил(а) питомца — ваш питомец"],
  [{ by: { id: "anna" }, action: "feed" }, null],
  [{ action: "feed" }, null],
])("tells of the pet: %o", (event, text) => {
  // The event is spread last, so its `pet: null` replaces the default Рекс and brings out the
  // wording for a nameless pet.
  expect(petText({ pet: { name: "Рекс", sex: "m" }, ...event }, "anna")).toBe(text);
});
