import type { Chat } from "@/server/api/records";
import { readCache, writeCache } from "@/server/cache";
import { onlyChats, sortChats } from "./merging";
import { sealChat } from "./sealed";

/**
 * How many of the newest chats are stored for the next start. Writing a thousand would hold up the page, reading them
 * would delay its first rows, and offline only the 40 newest chats have messages to read anyway.
 */
const STORED = 200;
/** The newest chats, which change with every message. The others are stored apart, and hardly ever written. */
const LIVELY = 40;

/** The others as last written; null before the first write, since an earlier run may have left old ones. */
let storedOthers: readonly Chat[] | null = null;

/** The list as the last run left it. */
export function readStoredChats(): readonly Chat[] {
  const lively = onlyChats(readCache("chats") ?? []);
  const ids = new Set(lively.map(({ id }) => id));
  // between two writes a chat may stand in both
  return [...lively, ...onlyChats(readCache("otherChats") ?? []).filter(({ id }) => !ids.has(id))];
}

export function writeStoredChats(list: readonly Chat[]): void {
  const newest = sortChats(list).slice(0, STORED);
  writeCache("chats", newest.slice(0, LIVELY).map(sealChat));
  const others = newest.slice(LIVELY);
  const known = storedOthers;
  if (known && others.length === known.length && others.every((chat, at) => chat === known[at])) return;
  storedOthers = others;
  writeCache("otherChats", others.map(sealChat));
}
