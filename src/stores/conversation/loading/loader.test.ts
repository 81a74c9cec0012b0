/*
 * Drives a chat's loader against a small server in memory and checks what the list shows when
 * answers, changes and jumps overlap. `fetch` is stubbed to pass sync requests to a `History`,
 * whose answers can be held back, so a test decides what happens while one is under way. Messages
 * have one-letter names in the order of their writing, and `show` joins them to a string, so most
 * expectations read like "…fgh". Each test starts with a new `History` and opens a chat id that no
 * other test has used.
 */
import "fake-indexeddb/auto";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { raise } from "@/platform/events";
import type { Message, SyncReply } from "@/server/api/records";
import { readMessages, writeMessages } from "@/server/cache";
import { setBlockedLocal } from "@/stores/blocked";
import { openChat as shownChat } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { conversationOf } from "../conversations";
import { loaderOf } from "./loader";

/** "a" was written first, "z" last. */
const written = (name: string, fields: Partial<Message> = {}): Message => ({
  id: name,
  sender_id: "boris",
  content: name,
  created_at: `2026-01-01T12:00:${String(name.charCodeAt(0) - 97).padStart(2, "0")}.000Z`,
  ...fields,
});

/** The chat's history on the server; its clock shows how often it has been asked or written to. */
class History {
  #now = 0;
  #messages: Array<Message & { changedAt: string }> = [];
  #deleted: Array<{ id: string; at: string }> = [];
  readonly asked: string[] = [];
  /** Holds the answer to the next such question. */
  #held = new Map<string, Promise<void>>();

  #tick(): string {
    // Padded because times are compared as strings: "0009" is below "0010", but "9" would be above
    // "10".
    this.#now += 1;
    return String(this.#now).padStart(4, "0");
  }
  write(names: string, fields: Partial<Message> = {}): void {
    for (const name of names) {
      const message = { ...written(name, fields), changedAt: this.#tick() };
      // Writing a name again replaces the message and gives it a new `changedAt`, while
      // `created_at` follows from the name. So an edited "b" keeps its place and still turns up in
      // the next sync.
      this.#messages = [...this.#messages.filter(({ id }) => id !== name), message].sort((a, b) =>
        a.created_at < b.created_at ? -1 : 1,
      );
    }
  }
  delete(id: string): void {
    this.#messages = this.#messages.filter((message) => message.id !== id);
    this.#deleted.push({ id, at: this.#tick() });
  }
  hold(question: string): () => void {
    // The promise runs its callback at once, so `letGo` is already the real `resolve` when it is
    // returned.
    let letGo = () => {};
    this.#held.set(question, new Promise((resolve) => (letGo = resolve)));
    return letGo;
  }
  async answer(query: URLSearchParams): Promise<Partial<SyncReply>> {
    // A request without any of the four places asks for the newest page.
    const [kind = "limit"] = ["since", "before", "after", "around"].filter((name) => query.has(name));
    this.asked.push(kind);
    const place = query.get(kind)!;
    const all = this.#messages;
    const size = 3;
    // Where a page of three begins. With "abcdefgh", `limit` starts at 5 and gives "fgh", `around`
    // "b" starts at 0 and gives "abc". An unknown id gives -2, so the page ends at 1 and holds
    // just "a".
    const from = {
      since: 0,
      limit: Math.max(0, all.length - size),
      before: Math.max(0, all.findIndex(({ created_at }) => created_at >= place) - size),
      after: all.findIndex(({ created_at }) => created_at > place),
      around: all.findIndex(({ id }) => id === place) - 1,
    }[kind]!;
    const to = kind === "before" ? all.findIndex(({ created_at }) => created_at >= place) : from + size;
    const isSync = kind === "since";
    // Put together before the wait below, so a held answer lacks whatever is written or deleted
    // while it is held.
    const reply = {
      messages: isSync ? all.filter(({ changedAt }) => changedAt > place) : all.slice(Math.max(0, from), to),
      deleted: isSync ? this.#deleted.filter(({ at }) => at > place).map(({ id }) => id) : [],
      authors: [],
      now: this.#tick(),
      has_more: from > 0,
      has_newer: !isSync && to < all.length,
    };
    const held = this.#held.get(kind);
    // Only one answer is held; the next question of the same kind goes through.
    this.#held.delete(kind);
    await held;
    return reply;
  }
}

let history: History;
/**
 * Not reset between tests, so that none meets the rows another one left.
 */
let chats = 0;
let isDown = false;
/** A chat that nobody has opened before. */
function openChat() {
  chats += 1;
  const chatId = `chat-${chats}`;
  shownChat.set({ id: chatId, kind: "direct" });
  const { list } = conversationOf(chatId);
  const show = () => {
    const held = list.get();
    // A leading "…" means that older messages are missing, a trailing one that newer ones are; "?"
    // means that there is no list yet.
    return `${held?.hasOlder ? "…" : ""}${held?.order.join("") ?? "?"}${held?.hasNewer ? "…" : ""}`;
  };
  return { chatId, loader: loaderOf(chatId), show };
}

beforeEach(() => {
  history = new History();
  isDown = false;
  vi.spyOn(console, "debug").mockImplementation(() => {});
  vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
  vi.stubGlobal("fetch", async (url: string) => {
    if (isDown) return Response.json({ error: "down" }, { status: 500 });
    const { pathname, searchParams } = new URL(url);
    return Response.json(pathname.endsWith("/messages/sync/") ? await history.answer(searchParams) : {});
  });
  ownProfile.set({ id: "anna", username: "anna" });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it("asks once more for all who ask during a sync: the running one may have missed their reason", async () => {
  history.write("ab");
  const { loader, show } = openChat();
  await loader.syncNewMessages();
  const letGo = history.hold("since");
  const first = loader.syncNewMessages();
  await vi.waitFor(() => expect(history.asked).toEqual(["limit", "since"]));
  // The held answer was made without "c", so only another request can bring it.
  history.write("c");
  const others = [loader.syncNewMessages(), loader.syncNewMessages()];
  letGo();
  await Promise.all([first, ...others]);
  // Three requests in all: the first page, the held sync, and a single one for both later callers.
  expect([show(), history.asked.length]).toEqual(["abc", 3]);
});

it("keeps a reaction that was told of while an older answer was under way", async () => {
  history.write("ab");
  const { chatId, loader } = openChat();
  await loader.syncNewMessages();
  vi.stubGlobal("window", new EventTarget());
  history.write("c");
  const letGo = history.hold("since");
  const answer = loader.syncNewMessages();
  await vi.waitFor(() => expect(history.asked.at(-1)).toBe("since"));
  // The row of "c" isn't in the list yet, and the held answer has it without reactions, so the
  // reaction must be kept until that answer is taken in.
  raise("velk:reaction", {
    chat_id: chatId,
    message_id: "c",
    reactions: [{ emoji: "👍", count: 1, users: ["anna"] }],
    at: 0,
  });
  letGo();
  await answer;
  expect(loader.conversation.list.get()!.byKey.get("c")!.reactions).toEqual([
    { emoji: "👍", count: 1, mine: true },
  ]);
});

it("shows what was changed while an older page was on its way", async () => {
  history.write("abcdef");
  const { loader, show } = openChat();
  await loader.syncNewMessages();
  const letGo = history.hold("before");
  const page = loader.loadOlderMessages();
  await vi.waitFor(() => expect(history.asked.at(-1)).toBe("before"));
  // The held page has "b" as it was before this change.
  history.write("b", { content: "changed" });
  await loader.syncNewMessages(); // passes over it: it isn't there yet
  letGo();
  await page;
  const contentOf = (id: string) => loader.conversation.list.get()?.byKey.get(id)?.content;
  await vi.waitFor(() => expect([show(), contentOf("b")]).toEqual(["abcdef", "changed"]));
});

it("loses nothing that came between the last page after a jump and its answer", async () => {
  history.write("abcdefgh");
  const { loader, show } = openChat();
  await loader.syncNewMessages();
  await loader.reach("b");
  expect(show()).toBe("abc…");
  await loader.loadNewerMessages();
  const letGo = history.hold("after");
  // This page brings "gh" and says that nothing newer follows, which stops being true once "i" is
  // written. The list then looks complete without "i", and the next sync has to bring it.
  const page = loader.loadNewerMessages();
  await vi.waitFor(() => expect(history.asked.at(-1)).toBe("after"));
  history.write("i");
  await loader.syncNewMessages(); // passes over it: newer ones are still missing
  expect([show(), loader.state.get().behind]).toEqual(["abcdef…", 1]);
  letGo();
  await page;
  await loader.syncNewMessages();
  expect([show(), loader.state.get().behind]).toEqual(["abcdefghi", 0]);
});

it("counts what others wrote behind a jump, and not what only changed", async () => {
  history.write("abcdefgh");
  const { loader, show } = openChat();
  await loader.syncNewMessages();
  await loader.reach("b");
  // Both are older than "h", the newest message seen before the jump, so neither counts as new.
  history.write("eb", { content: "edited" });
  history.write("ij");
  history.write("k", { sender_id: "anna" });
  setBlockedLocal("clara", true);
  history.write("l", { sender_id: "clara" });
  history.delete("c");
  await loader.syncNewMessages();
  history.delete("i");
  await loader.syncNewMessages();
  // "i" and "j" counted at first, then "i" was deleted. "k" is the user's own and "l" comes from
  // somebody blocked.
  expect(loader.state.get().behind).toBe(1);
  // the rows on the screen stay current
  expect(conversationOf(loader.conversation.chatId).list.get()!.byKey.get("b")!.content).toBe("edited");
  await loader.returnToLatest();
  await loader.syncNewMessages();
  // The rows from before the jump may stand in front of the new page or be gone; both are fine.
  expect([show(), loader.state.get().behind]).toEqual([expect.stringMatching(/^…(fgh)?jkl$/), 0]);
});

it.each(["limit", "around"])(
  "jumps to an old message of a cached chat right after the start, whichever answer is late: %s",
  async (late) => {
    history.write("abcdefgh");
    const { chatId, loader, show } = openChat();
    // Dated "0008", the server's time after its eight writes, so the cache is up to date.
    await writeMessages(
      chatId,
      ["f", "g", "h"].map((name) => written(name)),
      "0008",
      true,
    );
    const letGo = history.hold(late);
    const opening = loader.syncNewMessages();
    // Started without waiting for the opening, so that the two run against each other.
    const jump = loader.reach("b");
    // Waits for the one that isn't held, which makes sure that the other ends last.
    await (late === "limit" ? jump : opening);
    letGo();
    expect(await jump).toBe("b");
    await opening;
    await loader.syncNewMessages();
    // Neither the late first page nor a further sync may pull the list back to the newest
    // messages.
    expect(show()).toBe("abc…");
  },
);

it("stays where it is when a message to jump to is gone", async () => {
  history.write("abcdefgh");
  const { loader, show } = openChat();
  await loader.syncNewMessages();
  // `null` says that the message is gone, `undefined` below that the server couldn't be asked. The
  // list stays as it was in both cases.
  expect([await loader.reach("x"), show()]).toEqual([null, "…fgh"]);
  isDown = true;
  expect([await loader.reach("b"), show()]).toEqual([undefined, "…fgh"]);
});

it("says when a chat can't be had, and tries again", async () => {
  history.write("abcd");
  isDown = true;
  const { loader, show } = openChat();
  expect(await loader.syncNewMessages()).toBe(false);
  expect([loader.state.get().first, show()]).toEqual(["failed", "?"]);
  isDown = false;
  await loader.syncNewMessages();
  // The failed attempt leaves nothing behind that would turn this one into a mere sync: it brings
  // a whole first page.
  expect([loader.state.get().first, show()]).toEqual(["done", "…bcd"]);
  // nothing beyond the first page was lost
  await loader.loadOlderMessages();
  expect(show()).toBe("abcd");
});

it("shows the cached messages before any answer, drops what was deleted since, and reaches older ones", async () => {
  history.write("abcdefgh");
  const { chatId, loader, show } = openChat();
  // Asks the server directly for the page before "h", which is "efg", to fill the cache with it.
  // "h" is thus missing on the disk, and "f" is deleted only afterwards.
  const { messages, now } = (await history.answer(
    new URLSearchParams({ before: written("h").created_at }),
  )) as SyncReply;
  await writeMessages(chatId, messages, now, true);
  history.delete("f");
  const letGo = history.hold("limit");
  const opening = loader.syncNewMessages();
  // The first page is still held, so these rows can only come from the disk.
  await vi.waitFor(() => expect(show()).toBe("…efg"));
  letGo();
  await opening;
  // "f" may still stand in the list while it is marked as leaving, hence the two forms.
  await vi.waitFor(() => expect(show()).toMatch(/^…egh$|^…efgh$/));
  expect(conversationOf(chatId).leaving.get().has("f")).toBe(true);
  await loader.loadOlderMessages();
  expect(show()).toMatch(/^…?bcde/);
  // The deletion has to reach the disk as well, or "f" would show again at the next start.
  await vi.waitFor(async () =>
    expect((await readMessages(chatId))?.messages.map(({ id }) => id)).not.toContain("f"),
  );
});
