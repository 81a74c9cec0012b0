import { describe, expect, it } from "vitest";
import type { Chat } from "@/server/api/records";
import { type ChatQuery, filterChats, orderChats } from "./order";

const ids = (chats: readonly Chat[]) => chats.map(({ id }) => id).join(" ");
const at = (hour: number) => `2026-03-01T${String(hour).padStart(2, "0")}:00:00.000Z`;

describe("the order", () => {
  it.each<[string, Chat[], string]>([
    [
      "the newest message comes first, without one the chat's own time counts",
      [
        { id: "a", last_message_at: at(1) },
        { id: "b", created_at: at(3) },
        { id: "c", last_message_at: at(2) },
      ],
      "b c a",
    ],
    [
      "pinned chats stand above the others, the newest pin on top",
      [
        { id: "a", last_message_at: at(9) },
        { id: "b", pinned_at: at(1), last_message_at: at(5) },
        { id: "c", pinned_at: at(2) },
      ],
      "c b a",
    ],
    [
      "the Wall stands above the pinned ones",
      [
        { id: "a", pinned_at: at(1) },
        { id: "w", kind: "wall" },
      ],
      "w a",
    ],
    ["equals keep the order in which they came", [{ id: "b" }, { id: "a" }, { id: "c" }], "b a c"],
  ])("%s", (_, chats, expected) => expect(ids(orderChats(chats))).toBe(expected));

  it("follows pins that the list doesn't know yet", () => {
    const chats: Chat[] = [{ id: "a", pinned_at: at(1) }, { id: "b" }];
    expect(ids(orderChats(chats, ({ id }) => (id === "b" ? at(2) : null)))).toBe("b a");
  });
});

describe("the filter", () => {
  const people = { anna: "Анна", boris: "Борис", mina: "Мина" };
  const member = (id: keyof typeof people) => ({ id, username: people[id] });
  const chats: Chat[] = [
    { id: "boris", participants: [member("anna"), member("boris")], unread_count: 2 },
    { id: "mina", participants: [member("anna"), member("mina")] },
    { id: "trip", is_group: true, name: "Поход", participants: [member("anna"), member("mina")] },
    { id: "news", kind: "channel", name: "Новости Бориса", unread_count: 1 },
    { id: "wall", kind: "wall" },
  ];
  const query: ChatQuery = {
    filter: "all",
    text: "",
    userId: "anna",
    membersOf: (chat) => chat.participants ?? [],
  };

  it.each<[Partial<ChatQuery>, string]>([
    [{}, "boris mina trip news wall"],
    [{ filter: "unread" }, "boris news"],
    [{ filter: "channels" }, "news wall"],
    [{ text: "  БОРИС " }, "boris news"],
    [{ text: "мина" }, "mina trip"],
    // the own name is in every chat
    [{ text: "анна" }, ""],
    // people are found without the sign, chats aren't
    [{ text: "@борис" }, ""],
    [{ text: "борис", filter: "channels" }, "news"],
  ])("%j leaves %j", (part, expected) =>
    expect(ids(filterChats(chats, { ...query, ...part }))).toBe(expected),
  );
});
