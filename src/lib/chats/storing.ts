import type { Chat } from "@/lib/api/records";
import { writeCache } from "@/lib/cache";
import { after } from "@/lib/cleanup";
import { sortChats } from "./merging";
import { sealChat } from "./sealed";
import { chatList } from "./state";

/**
 * So many of the newest chats wait for the next start. Writing a thousand would hold up the page, reading them
 * delays its first rows, and offline only the messages of the 40 newest are there to be read anyway.
 */
const STORED_CHATS = 200;

/** A busy page writes after this time all the same. */
const STORE_WITHIN_MS = 2000;
const UNKNOWN_IDLE_MS = 200;

/** Writing takes some milliseconds: not between a tap and its answer. */
function whenIdle(act: () => void): void {
  if (typeof requestIdleCallback === "function") requestIdleCallback(act, { timeout: STORE_WITHIN_MS });
  else after(UNKNOWN_IDLE_MS, act);
}

const toStored = (list: readonly Chat[]): Chat[] =>
  (list.length > STORED_CHATS ? sortChats(list).slice(0, STORED_CHATS) : list).map(sealChat);

let storedList: readonly Chat[] | null = null;
let isWaiting = false;

/** Writes the held list into the cache when the page has nothing better to do. */
export function storeChatsSoon(): void {
  if (isWaiting || chatList.get() === storedList) return;
  isWaiting = true;
  whenIdle(() => {
    isWaiting = false;
    storedList = chatList.get();
    writeCache("chats", toStored(storedList));
  });
}
