import { raise } from "@/platform/events";
import { isSameRecord } from "@/platform/identity";
import type { CustomEmojiRange } from "@/platform/markup";
import { readStoredJson, writeStored } from "@/platform/storage";
import { cutText } from "@/platform/text";
import type { EffectKind, Message, ReplyRef } from "@/server/api/records";
import { cachesFrozen } from "@/server/cache";

/** `clearSessionCache` removes this entry by its name when the user signs out. */
export const DRAFTS_KEY = "velk:drafts";
const MAX_LENGTH = 10_000;
export const MAX_DRAFTS = 200;

/** The message or comment that a draft answers: its server id, and what is needed to show it above the field. */
export type Answered = Pick<ReplyRef, "id"> & Partial<ReplyRef>;

/** What a draft holds besides its text. */
export interface DraftRest {
  answered?: Answered;
  /** Which characters stand for custom emoji. */
  ranges?: readonly CustomEmojiRange[];
  /** The sound chosen to come with the message. */
  sound?: NonNullable<Message["sound"]>;
  /** How the message will be sent. */
  sendAs?: { silent?: boolean; effect?: EffectKind };
}

/** As it is stored: the text left in a chat's composer, and when it last changed, ms since the epoch. */
interface ChatDraft {
  t: string;
  at: number;
  re?: Answered;
  emoji?: readonly CustomEmojiRange[];
  sound?: DraftRest["sound"];
  as?: DraftRest["sendAs"];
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

export function readWholeDraft(chatId: string): DraftRest & { text: string } {
  const { t: text = "", re, emoji, sound, as } = readDrafts().get(chatId) ?? {};
  return {
    text,
    answered: typeof re?.id === "string" ? re : undefined,
    ranges: Array.isArray(emoji) ? emoji : undefined,
    sound: typeof sound?.id === "string" ? sound : undefined,
    sendAs: typeof as === "object" && as ? as : undefined,
  };
}

/** The unfinished texts by chat. */
export const readAllDrafts = (): Record<string, string> =>
  Object.fromEntries([...readDrafts()].map(([chatId, { t }]) => [chatId, t]));

/** The part of a text that a draft can keep; nothing of a blank one. */
export const keptOf = (text: string): string => (text.trim() ? cutText(text, MAX_LENGTH) : "");

/** Keeps the text as it was typed; a blank one removes the draft. */
export function saveDraft(chatId: string, text: string, written: DraftRest = {}): void {
  if (cachesFrozen()) return;
  const drafts = readDrafts();
  const kept = keptOf(text);
  const before = drafts.get(chatId);
  const { answered: re, ranges, sound, sendAs } = written;
  const rest = { re, emoji: ranges?.length ? ranges : undefined, sound, as: sendAs };
  const isSame = kept === (before?.t ?? "");
  if (isSame && (!before || isSameRecord(before, { ...before, ...rest }))) return;
  if (kept) drafts.set(chatId, { t: kept, at: Date.now(), ...rest });
  else drafts.delete(chatId);

  const oldestFirst = [...drafts].sort(([, a], [, b]) => (a.at || 0) - (b.at || 0));
  writeStored(DRAFTS_KEY, JSON.stringify(Object.fromEntries(oldestFirst.slice(-MAX_DRAFTS))), "account");
  raise("velk:drafts", { chatId });
}
