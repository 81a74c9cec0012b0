import { busyWhile } from "@/platform/log";
import { readStoredJson, writeStored } from "@/platform/storage";
import { createStore, type Store } from "@/platform/store";
import { cachesFrozen } from "@/server/cache";
import type { Attachment } from "@/stores/conversation";
import { readDraft } from "@/stores/drafts";
import { keepTray } from "@/stores/trays";
import { keepChanges, keepText } from "../keeping";
import type { PostDraft } from "../types";

/** What is being written for one feed. */
export interface Written {
  text: string;
  files: readonly Attachment[];
  sound: NonNullable<PostDraft["sound"]> | null;
  /** Of a poll, as typed; its question is the text. null while none is written. */
  options: readonly string[] | null;
}

const NOTHING_WRITTEN: Written = { text: "", files: [], sound: null, options: null };

/** One of the account's traces: the session cache removes it at a sign-out. */
const PARTS_KEY = "velk:post-parts";

/** What a draft of a post has beside its text, by feed. */
type Parts = Partial<Record<string, Pick<Written, "sound" | "options">>>;

function readParts(): Parts {
  const stored = readStoredJson(PARTS_KEY);
  return typeof stored === "object" && stored !== null ? (stored as Parts) : {};
}

function saveParts(chatId: string, { sound, options }: Written): void {
  if (cachesFrozen()) return;
  const { [chatId]: before, ...others } = readParts();
  if (!before && !sound && !options) return;
  const parts = sound || options ? { ...others, [chatId]: { sound, options } } : others;
  writeStored(PARTS_KEY, Object.keys(parts).length > 0 ? JSON.stringify(parts) : null, "account");
}

export const joinTexts = (...texts: Array<string | null>): string => texts.filter(Boolean).join("\n");

const drafts = new Map<string, Store<Written>>();

/** What is being written for a feed; kept while other screens are open and for the next start. */
export function writtenFor(chatId: string): Store<Written> {
  const known = drafts.get(chatId);
  if (known) return known;
  const written = createStore<Written>({
    ...NOTHING_WRITTEN,
    ...readParts()[chatId],
    text: readDraft(chatId),
  });
  drafts.set(chatId, written);
  keepText(chatId, written);
  keepChanges(written, (now) => saveParts(chatId, now));
  keepTray(chatId, written, ({ files }) => files);
  busyWhile("writing", written, ({ files }) => files.length > 0);
  return written;
}
