import { createStore, type Store } from "@/platform/store";
import type { Chat, ChatKind, ProfileRecord, WallState } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";
import { keepIdentity } from "./identity";
import { onlyChats } from "./merging";
import { rememberSealed } from "./sealed";

/** The chat that the page shows beside or over the list. */
export interface OpenChat {
  id: string;
  kind?: ChatKind;
  title?: string;
}

/**
 * A store that begins with what the cache holds. It looks there at its first use and not when the module loads:
 * a start that finds traces of another account wipes them in between.
 */
function createCachedStore<T>(readCached: () => T): Store<T> {
  let store: Store<T> | null = null;
  const use = () => {
    store ??= createStore(readCached());
    return store;
  };
  return {
    get: () => use().get(),
    set: (next) => use().set(next),
    subscribe: (listener) => use().subscribe(listener),
  };
}

/** The own profile as the chat page knows it; first the cached one. */
export const ownProfile = createCachedStore<ProfileRecord | null>(() => readCache("user"));
/** Every chat of the user in the list's order. A refresh keeps the identity of records that didn't change. */
export const chatList = createCachedStore<readonly Chat[]>(() =>
  rememberSealed(onlyChats(readCache("chats") ?? [])),
);
/** Whether a list has been read, from the cache or the server: only then does an empty one mean "no chats". */
export const isChatListKnown = createCachedStore(
  () => chatList.get().length > 0 || readCache("chats") !== null,
);
export const savedChat = createCachedStore<Chat | null>(() => readCache("saved"));
export const wallState = createCachedStore<WallState | null>(() => readCache("wall"));
/** Whoever shows a chat sets it, and sets null when it goes: reading marks and counters follow. */
export const openChat = createStore<OpenChat | null>(null);
/** The chat in the list on which the mouse was pressed last: it opens as soon as the button is let go. */
export const pressedChat = createStore<string | null>(null);

export const findChat = (chatId: string): Chat | undefined =>
  chatList.get().find((chat) => chat.id === chatId);

/** What a chat is when whoever opens it knows no more than its id. */
export const chatKindOf = (chatId: string): ChatKind | undefined =>
  findChat(chatId)?.kind ?? (wallState.get()?.id === chatId ? "wall" : undefined);

/** Changes fields of the held profile and of its cached copy, which others may have changed meanwhile. */
export function patchOwnProfile(fields: Partial<ProfileRecord>): void {
  const held = ownProfile.get();
  if (!held) return;
  ownProfile.set(keepIdentity(held, { ...held, ...fields }));
  const cached = readCache("user");
  writeCache("user", { ...(cached?.id === held.id ? cached : held), ...fields });
}

/** Changes fields of the held Wall record and of its cached copy; nothing before the Wall has loaded. */
export function patchWall(fields: Partial<WallState>): void {
  const held = wallState.get();
  if (!held) return;
  const wall = { ...held, ...fields };
  wallState.set(wall);
  writeCache("wall", wall);
}
