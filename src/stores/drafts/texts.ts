import { raise } from "@/platform/events";
import { readStoredJson, writeStored } from "@/platform/storage";
import { cutText } from "@/platform/text";
import { cachesFrozen } from "@/server/cache";

/** One of the account's traces: the session cache removes it at a sign-out. */
export const DRAFTS_KEY = "velk:drafts";
const MAX_LENGTH = 10_000;
const MAX_DRAFTS = 200;

/** As it is stored: the text left in a chat's composer, and when it last changed, ms since the epoch. */
interface ChatDraft {
  t: string;
  at: number;
}

const isDraft = (value: unknown): value is ChatDraft =>
  typeof value === "object" && value !== null && "t" in value && typeof value.t === "string";

export function draftsIn(stored: unknown): Map<string, ChatDraft> {
  if (typeof stored !== "object" || stored === null) return new Map();
  return new Map(Object.entries(stored).filter((entry): entry is [string, ChatDraft] => isDraft(entry[1])));
}

const readDrafts = (): Map<string, ChatDraft> => draftsIn(readStoredJson(DRAFTS_KEY));

/** The unfinished text of a chat; empty when there is none. */
export const readDraft = (chatId: string): string => readDrafts().get(chatId)?.t ?? "";

/** The unfinished texts by chat. */
export const readAllDrafts = (): Record<string, string> =>
  Object.fromEntries([...readDrafts()].map(([chatId, { t }]) => [chatId, t]));

/** A text as far as it is kept. */
export const keptOf = (text: string): string => (text.trim() ? cutText(text, MAX_LENGTH) : "");

/** Keeps the text as it was typed; a blank one removes the draft. */
export function saveDraft(chatId: string, text: string): void {
  if (cachesFrozen()) return;
  const drafts = readDrafts();
  const kept = keptOf(text);
  if (kept === (drafts.get(chatId)?.t ?? "")) return;
  if (kept) drafts.set(chatId, { t: kept, at: Date.now() });
  else drafts.delete(chatId);

  const oldestFirst = [...drafts].sort(([, a], [, b]) => (a.at || 0) - (b.at || 0));
  writeStored(DRAFTS_KEY, JSON.stringify(Object.fromEntries(oldestFirst.slice(-MAX_DRAFTS))), "account");
  raise("velk:drafts", { chatId });
}
