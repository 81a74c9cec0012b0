/*
 * Checks that a message which reaches the conversation ahead of its first page survives that page,
 * with and without messages on the disk. The stubbed `fetch` tells a first request from a sync by
 * the missing `since`.
 */
import "fake-indexeddb/auto";
import { afterEach, expect, it, vi } from "vitest";
import type { Message, SyncReply } from "@/server/api/records";
import { writeMessages } from "@/server/cache";
import { openChat } from "@/stores/chats";
import { conversationOf } from "../conversations";
import { loaderOf } from "./loader";

const at = (name: string): string => `2026-01-01T12:00:0${name.charCodeAt(0) - 96}.000Z`;
const written = (name: string): Message => ({ id: name, content: name, created_at: at(name) });

afterEach(() => vi.unstubAllGlobals());

it.each([false, true])(
  "keeps a message that came before the first page, and all that is behind it (on the disk: %s)",
  async (isCached) => {
    const chatId = `chat-${isCached}`;
    vi.stubGlobal("localStorage", { getItem: () => null, setItem: () => {}, removeItem: () => {} });
    vi.stubGlobal("fetch", async (url: string) => {
      const isFirst = !new URL(url).searchParams.has("since");
      const reply: SyncReply = {
        messages: isFirst ? ["b", "c"].map(written) : [],
        deleted: [],
        authors: [],
        now: at(isFirst ? "c" : "e"), // the first answer was made before "d"
        has_more: true,
      };
      return Response.json(reply);
    });
    if (isCached) await writeMessages(chatId, ["a", "b"].map(written), at("b"), true);
    openChat.set({ id: chatId, kind: "direct" });
    const { list, settle } = conversationOf(chatId);
    // Puts "d" in before any answer; the first page holds just "b" and "c" and is dated before
    // "d".
    settle("d", written("d"));
    const seen: boolean[] = [];
    list.subscribe(() => seen.push(list.get()!.order.includes("d")));
    await loaderOf(chatId).syncNewMessages();
    expect(list.get()).toMatchObject({ hasOlder: true, hasNewer: false });
    // With a cache "a" may stand in front, so only the end is compared.
    expect(list.get()!.order.slice(-3)).toEqual(["b", "c", "d"]);
    // Looks at each list on the way, not just the last: "d" must not vanish for a moment.
    expect(seen).not.toContain(false);
  },
);
