import { listen } from "@/platform/cleanup";
import { isSameRecord } from "@/platform/identity";
import { cachesFrozen } from "@/server/cache";
import { askBeforeClosing } from "@/stores/outgoing";
import {
  DRAFTS_KEY,
  type DraftRest,
  draftsIn,
  keptOf,
  MAX_DRAFTS,
  readDraft,
  readWholeDraft,
  saveDraft,
} from "./texts";

/**
 * How long a changed draft waits before it is stored. After a send the text is empty and waits less: a crash before
 * that would bring the sent text back into the field. Not at once, so that the message itself goes first.
 */
export const saveDelayMs = (text: string): number => (text ? 400 : 100);

/** A text field of this tab that shows a draft. */
interface Field {
  read: () => string;
  write: (text: string) => void;
}

const fields = new Map<string, Field>();
/** One listener serves all fields. */
let isListening = false;

function parse(value: string | null): ReturnType<typeof draftsIn> {
  try {
    return draftsIn(JSON.parse(value ?? "null"));
  } catch {
    return draftsIn(null);
  }
}

function hearOtherTab({ key, oldValue, newValue }: StorageEvent): void {
  if (key !== DRAFTS_KEY) return;
  const [before, after] = [parse(oldValue), parse(newValue)];
  for (const [chatId, { read, write }] of fields) {
    const [old, now] = [before.get(chatId), after.get(chatId)];
    // the draft wasn't sent, but pushed out by newer ones: the field keeps its text
    if (!now && after.size === MAX_DRAFTS) continue;
    // a field that differs from the old draft was typed in since, and keeps its text
    if (!isSameRecord(old, now) && keptOf(read()) === (old?.t ?? "")) write(now?.t ?? "");
  }
}

/** Saves the draft; if the storage has no room for it, the browser asks before it closes the page. */
export function keepDraft(chatId: string, text: string, rest?: DraftRest): void {
  saveDraft(chatId, text, rest);
  askBeforeClosing(`draft ${chatId}`, !cachesFrozen() && readDraft(chatId) !== keptOf(text));
}

/**
 * Puts an unsent text back above what was written since, in the draft and in the field that shows it. False when the
 * draft has no room for both: then it stays as it was, and the text must be kept elsewhere.
 */
export function returnToDraft(chatId: string, text: string, { answered, ranges }: DraftRest = {}): boolean {
  const field = fields.get(chatId);
  const written = field ? field.read() : readDraft(chatId);
  // a page that crashed right after the send has left the same text in the draft
  if (!text || written.trim() === text.trim() || cachesFrozen()) return true;
  const both = written.trim() ? `${text}\n${written}` : text;
  if (keptOf(both) !== both) return false;
  const below = readWholeDraft(chatId);
  const known = (below.text === written && below.ranges) || [];
  const moved = known.map((range) => ({ ...range, offset: range.offset + text.length + 1 }));
  saveDraft(chatId, both, {
    ...below,
    answered: answered ?? below.answered,
    ranges: [...(ranges ?? []), ...moved],
  });
  // a full storage still holds the older draft, and the field may be filled from it
  if (readDraft(chatId) !== both) return false;
  askBeforeClosing(`draft ${chatId}`, false);
  field?.write(both);
  return true;
}

/** Shows another tab's changes of a draft in this field, until undone: a text sent there could be sent again here. */
export function followDraft(chatId: string, field: Field): () => void {
  if (!isListening && typeof window !== "undefined") listen(window, "storage", hearOtherTab);
  isListening = true;
  fields.set(chatId, field);
  return () => {
    if (fields.get(chatId) === field) fields.delete(chatId);
  };
}
