import { after, Cleanup, listen, whenIdle } from "@/platform/cleanup";
import type { Chat } from "@/server/api/records";
import { chatList } from "./state";
import { writeStoredChats } from "./stored";

/** Storage is slow: while many messages arrive, the list is written only this often. */
const STORE_EVERY_MS = 10_000;
/** On a page that is never idle the list is written after this time all the same. */
const STORE_WITHIN_MS = 2000;
const UNKNOWN_IDLE_MS = 200;

/** Writing takes some milliseconds, which would delay the answer to a tap. */
const storeWhenIdle = () => void whenIdle(STORE_WITHIN_MS, UNKNOWN_IDLE_MS, store);

let storedList: readonly Chat[] | null = null;
let storedAt = Number.NEGATIVE_INFINITY;
let waiting: Cleanup | null = null;

function store(): void {
  if (!waiting) return; // written meanwhile, when the page was hidden
  waiting.run();
  waiting = null;
  storedList = chatList.get();
  storedAt = Date.now();
  writeStoredChats(storedList);
}

/** Writes the held list into the cache when the page has nothing better to do, or is about to go. */
export function storeChatsSoon(): void {
  if (waiting || chatList.get() === storedList) return;
  waiting = new Cleanup();
  waiting.add(after(Math.max(0, storedAt + STORE_EVERY_MS - Date.now()), storeWhenIdle));
  if (typeof document !== "undefined") waiting.add(listen(document, "visibilitychange", store));
}
