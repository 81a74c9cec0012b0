/*
 * Checks which chats filterChats leaves for a filter and a search text, seen by the user anna.
 * Each case lays its part over one base query and compares the remaining ids, joined in their
 * order, so a changed order fails as well.
 */
import { describe, expect, it } from "vitest";
import type { Chat } from "@/server/api/records";
import { type ChatQuery, filterChats } from "./order";

const ids = (chats: readonly Chat[]) => chats.map(({ id }) => id).join(" ");

describe("the filter", () => {
  const people = { anna: "Анна", boris: "Борис", mina: "Мина" };
  const member = (id: keyof typeof people) => ({ id, username: people[id] });
  // The name of trip doesn't contain "мина", so that search has to find it by its member.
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

  // Case and outer spaces don't count, and filter and text must both hold: "борис" leaves boris
  // and news, but among the channels only news.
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
