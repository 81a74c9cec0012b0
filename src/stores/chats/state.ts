import { createLazyStore, createStore } from "@/platform/store";
import type { Chat, ChatKind, LastMessageSummary, WallState } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";
import { rememberSealed } from "./sealed";
import { readStoredChats } from "./stored";

/** The chat that the page shows beside or over the list. */
export interface OpenChat {
  id: string;
  kind?: ChatKind;
  title?: string;
}

// What the cache holds is read at the first use: a start that finds traces of another account wipes them before.

/** Every chat of the user in the list's order. A refresh keeps the identity of records that didn't change. */
export const chatList = createLazyStore<readonly Chat[]>(() => rememberSealed(readStoredChats()));
/** Whether a list has been read, from the cache or the server: only then does an empty one mean "no chats". */
export const isChatListKnown = createLazyStore(
  () => chatList.get().length > 0 || readCache("chats") !== null,
);
export const savedChat = createLazyStore<Chat | null>(() => readCache("saved"));
export const wallState = createLazyStore<WallState | null>(() => readCache("wall"));
/** Set by the screen that shows a chat, and to null when that closes. Reading marks and counters follow it. */
export const openChat = createStore<OpenChat | null>(null);
/** The chat in the list on which the mouse was pressed last: it opens as soon as the button is let go. */
export const pressedChat = createStore<string | null>(null);

/** The newest own message of each chat that hasn't gone out for a while. In memory only. */
export const waitingMessages = createStore<ReadonlyMap<string, LastMessageSummary>>(new Map());

export const findChat = (chatId: string): Chat | undefined =>
  chatList.get().find((chat) => chat.id === chatId);

/** A chat's kind by its id alone, as far as the list or the Wall knows it. */
export const chatKindOf = (chatId: string): ChatKind | undefined =>
  findChat(chatId)?.kind ?? (wallState.get()?.id === chatId ? "wall" : undefined);

/** Changes fields of the held Wall record and of its cached copy; nothing before the Wall has loaded. */
export function patchWall(fields: Partial<WallState>): void {
  const held = wallState.get();
  if (!held) return;
  const wall = { ...held, ...fields };
  wallState.set(wall);
  writeCache("wall", wall);
}
