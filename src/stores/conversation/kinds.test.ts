/*
 * Follows one chat while first nothing, then the opened chat, then the list tells of its kind, and
 * the list is emptied again.
 */
import { expect, it } from "vitest";
import { createStore } from "@/platform/store";
import type { Chat } from "@/server/api/records";
import { chatList, openChat } from "@/stores/chats";
import { followKind } from "./kinds";

it("takes for secret whatever anybody calls so, and forgets it never", () => {
  const record = createStore<Chat | null>(null);
  const kind = followKind("c", record);
  expect(kind.get()).toBeNull();
  // a notification, or another page, may know less than the list
  openChat.set({ id: "c", kind: "direct" });
  record.set({ id: "c" });
  expect(kind.get()).toBe("direct");
  chatList.set([{ id: "c", kind: "secret" }]);
  expect(kind.get()).toBe("secret");
  // Now record and opened chat both say "direct", yet the remembered "secret" holds.
  chatList.set([]);
  expect(kind.get()).toBe("secret");
});
