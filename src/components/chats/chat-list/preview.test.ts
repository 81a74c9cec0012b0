/*
 * Checks the words that a chat row is built from: title, preview line, message snippet, custom
 * emoji and time label. The functions run on plain records, with the current time passed in where
 * it matters, and the expected words are mostly Russian. One test switches the shared language to
 * English and has to switch it back for those after it.
 */
import { describe, expect, it } from "vitest";
import { loadDictionary, setLanguage } from "@/platform/i18n";
import type { Chat, ChatParticipant, Message } from "@/server/api/records";
import { localisePreview } from "@/stores/chats";
import { splitEmoji } from "./CustomEmojiText";
import { type PreviewSources, previewOf } from "./preview";
import { messageSnippet } from "./snippet";
import { activityTime } from "./time";
import { chatTitle } from "./title";

const ME = "me";
/**
 * The name doubles as the id, so an empty name makes a member with an empty id, who still counts
 * as somebody other than the user.
 */
const people = (...names: string[]): ChatParticipant[] =>
  names.map((username) => ({ id: username, username }));
const me: ChatParticipant = { id: ME, username: "Я" };

// The wall ignores its own name, and a channel marked is_group is still called a channel. The user
// is left out beside others but named when alone. Empty names are dropped: "Анна", "" and "Борис"
// give "Анна, Борис". With no members the title takes the first eight characters of the id.
it.each<[Chat, ChatParticipant[], string]>([
  [{ id: "1", kind: "wall", name: "x" }, [], "Стена"],
  [{ id: "1", kind: "channel", is_group: true }, [], "Канал"],
  [{ id: "1", is_group: true, name: "Дача" }, people("Анна"), "Дача"],
  [{ id: "1", is_group: true, name: "" }, people("Анна"), "Группа"],
  [{ id: "1" }, [me, ...people("Анна")], "Анна"],
  [{ id: "1" }, [me], "Я"],
  [{ id: "1", kind: "secret" }, people("Анна", "", "Борис"), "Анна, Борис"],
  [{ id: "1" }, people(""), "Без названия"],
  [{ id: "0123456789" }, [], "Чат 01234567..."],
  [{ id: "1", kind: "system", name: "OVK" }, [], "OVK"],
])("calls %j with %j %j", (chat, members, title) => expect(chatTitle(chat, members, ME)).toBe(title));

describe("the preview of a row", () => {
  const last = (text: string, fields = {}) => ({
    last_message: { text, sender_id: "anna", read: false, ...fields },
  });
  // The initiator decides the words: the user's own id means waiting for an answer, another id
  // means an invitation.
  const pending = (initiator_id: string) => ({
    secret: { state: "pending" as const, initiator_id, initiator_pub: "" },
  });
  // Both are set at once: a case that expects other words shows that its rule comes before typing
  // and drafts, and the typing case shows that activity beats a draft.
  const busy = { activity: "печатает", draft: "привет" };

  it.each<[string, Partial<Chat>, Partial<PreviewSources>, object]>([
    ["while its members load", last("x"), { isLoading: true, ...busy }, { text: "Загрузка…" }],
    ["of the Wall", { kind: "wall", unread_count: 150 }, {}, { text: "Общая лента · новых: 150" }],
    ["of a quiet Wall", { kind: "wall", ...last("x") }, {}, { text: "Общая лента — пишут все" }],
    ["of a request to the user", { pending_for: ME }, busy, { text: "Запрос на переписку" }],
    ["of the user's request", { pending_for: "anna" }, {}, { text: "Ждём, когда собеседник примет запрос" }],
    ["of a request with a message", { pending_for: ME, ...last("Это я") }, {}, { text: "Это я" }],
    [
      "of an invitation",
      { kind: "secret", ...pending("anna") },
      busy,
      { text: "Приглашение в секретный чат" },
    ],
    [
      "of the user's invitation",
      { kind: "secret", ...pending(ME) },
      {},
      { text: "Ждём, когда собеседник примет" },
    ],
    ["of an empty secret chat", { kind: "secret" }, busy, { text: "Секретный чат" }],
    ["while somebody types", last("x"), busy, { kind: "activity", text: "печатает" }],
    ["with a draft", last("x"), { draft: "ну\n  вот" }, { kind: "draft", text: "ну вот" }],
    ["with a long draft", last("x"), { draft: "а".repeat(200) }, { kind: "draft", text: "а".repeat(140) }],
    ["with a draft in the open chat", last("x"), { draft: "ну", isSelected: true }, { text: "x" }],
    ["with a draft in a secret chat", { kind: "secret", ...last("x") }, { draft: "ну" }, { text: "x" }],
    ["of the user's own message", last("Да", { sender_id: ME }), {}, { isOwn: true, text: "Да" }],
    ["of a sealed message", last("x", { cipher: "c" }), {}, { text: "🔒 Зашифрованное сообщение" }],
    ["of somebody who is blocked", last("x"), { isBlocked: true }, { text: "Сообщение скрыто" }],
    ["of an opened one", last("x", { cipher: "c" }), { secretText: "тсс" }, { text: "тсс" }],
    ["of an empty chat", {}, {}, { kind: "note", text: "Сообщений пока нет" }],
  ])("%s", (_, chat, sources, expected) => {
    const rest = {
      userId: ME,
      isSelected: false,
      isLoading: false,
      activity: null,
      draft: "",
      isBlocked: false,
      secretText: undefined,
    };
    // A case's sources are spread last and override the neutral ones. toMatchObject compares only
    // the fields that a case names, so one with text alone doesn't check the kind.
    expect(previewOf({ chat: { id: "1", ...chat }, ...rest, ...sources })).toMatchObject(expected);
  });
});

// Several cases set competing fields to fix which wins: text over a file, a cipher over a voice
// message, voice over a file. The spoiler's offset counts from the untrimmed text: in " Это
// дворецкий" the hidden word starts at 5 and has 9 letters, so trimming has to come after masking.
// A latitude of 0 is still a place.
it.each<[Partial<Message>, string]>([
  [{ content: "  Привет ", file_url: "a.zip" }, "Привет"],
  [{ content: " Это дворецкий", entities: [{ type: "spoiler", offset: 5, length: 9 }] }, "Это ░░░░░░░░░"],
  [{ content: " ", cipher: "c", voice_url: "v" }, "🔒 Зашифрованное сообщение"],
  [{ video_url: "v" }, "▲ Видео-сообщение"],
  [{ voice_url: "v", file_url: "f" }, "🎤 Голосовое сообщение"],
  [{ geo_lat: 0 }, "📍 Геопозиция"],
  [{ poll: {} } as Partial<Message>, "📊 Опрос"],
  [{ action: { emoji: "👋", name: "Помахать", verb: "машет" } }, "👋"],
  [
    {
      content: "😉 Борис подмигивает Я",
      sender: { id: "boris", username: "Борис" },
      action: { emoji: "😉", name: "Подмигнуть", verb: "подмигивает" },
      action_target: me,
    },
    "😉 Вам подмигивает Борис",
  ],
  [{ file_url: "s3://1", file_name: "Лето.JPG" }, ""],
  [{ file_url: "s3://1", file_name: "Смета.pdf" }, "📎 Смета.pdf"],
  [{ file_url: "s3://1" }, "📎 Файл"],
  [{}, "Сообщение"],
])("puts %j into one line as %j", (fields, text) =>
  expect(messageSnippet({ id: "1", created_at: "", ...fields }, ME)).toBe(text),
);

it("translates what the server wrote and leaves alone what people did", async () => {
  await loadDictionary("en");
  setLanguage("en");
  // The third text starts with the same word as the first and yet stays as it is: a matching start
  // isn't enough for a translation.
  const shown = ["Файл", "📍 Геопозиция", "Файл потерялся"].map(localisePreview);
  // Comes before the check, so that a failed expectation can't leave English to later tests.
  setLanguage("ru");
  expect(shown).toEqual(["File", "📍 Location", "Файл потерялся"]);
});

it("draws custom emoji where they fit, and text everywhere else", () => {
  const emoji = (offset: number, length: number) => ({ offset, length, url: `${offset}` });
  // Offsets count UTF-16 units, of which a fox takes two: the text is 8 long and its second fox
  // starts at 5. The emoji at 7 with length 9 would end at 16. They are passed out of order, but
  // the result follows the text.
  const [first, second] = [emoji(0, 2), emoji(5, 2)];
  // one overlaps the first, one runs past the end
  expect(splitEmoji("🦊 ок🦊!", [second, emoji(1, 2), first, emoji(7, 9)])).toEqual([
    first,
    " ок",
    second,
    "!",
  ]);
  expect(splitEmoji("ок", [])).toEqual(["ок"]);
});

// Months count from 0, so 2 is March, and the current time below is 10 March 2026, 09:05. Midnight
// belongs to the day that it starts, and a minute earlier to the day before. A date from another
// year is shown without the year.
it.each([
  [new Date(2026, 2, 10, 0, 0), "00:00"],
  [new Date(2026, 2, 9, 23, 59), "вчера"],
  [new Date(2026, 2, 9, 0, 0), "вчера"],
  [new Date(2026, 2, 8, 23, 59), "08.03"],
  [new Date(2025, 11, 31, 12, 0), "31.12"],
])("dates %s as %s", (at, label) => {
  const chat = { id: "1", last_message_at: at.toISOString() };
  expect(activityTime(chat, new Date(2026, 2, 10, 9, 5))).toBe(label);
});
