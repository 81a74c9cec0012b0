import { raise } from "@/platform/events";
import { isSameRecord } from "@/platform/identity";
import { readStoredJson, writeStored } from "@/platform/storage";
import { cutText } from "@/platform/text";
import { cachesFrozen } from "@/server/cache";

/** One of the account's traces: the session cache removes it at a sign-out. */
export const DRAFTS_KEY = "velk:drafts";
const MAX_LENGTH = 10_000;
const MAX_DRAFTS = 200;

/** What a text answers, by the server's id, and whatever else its place needs to show it again. */
export interface Answered {
  id: string;
  quote?: string;
}

/** As it is stored: the text left in a chat's composer, and when it last changed, ms since the epoch. */
interface ChatDraft {
  t: string;
  at: number;
  re?: Answered;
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

export const readAnswered = (chatId: string): Answered | undefined => {
  const answered = readDrafts().get(chatId)?.re;
  return typeof answered?.id === "string" ? answered : undefined;
};

/** The unfinished texts by chat. */
export const readAllDrafts = (): Record<string, string> =>
  Object.fromEntries([...readDrafts()].map(([chatId, { t }]) => [chatId, t]));

/** A text as far as it is kept. */
export const keptOf = (text: string): string => (text.trim() ? cutText(text, MAX_LENGTH) : "");

/** Keeps the text as it was typed; a blank one removes the draft. */
export function saveDraft(chatId: string, text: string, answered?: Answered): void {
  if (cachesFrozen()) return;
  const drafts = readDrafts();
  const kept = keptOf(text);
  const before = drafts.get(chatId);
  if (kept === (before?.t ?? "") && (!kept || isSameRecord(answered, before?.re))) return;
  if (kept) drafts.set(chatId, { t: kept, at: Date.now(), re: answered });
  else drafts.delete(chatId);

  const oldestFirst = [...drafts].sort(([, a], [, b]) => (a.at || 0) - (b.at || 0));
  writeStored(DRAFTS_KEY, JSON.stringify(Object.fromEntries(oldestFirst.slice(-MAX_DRAFTS))), "account");
  raise("velk:drafts", { chatId });
}
