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
 * So long may a change wait to be written down. What was sent goes sooner, but behind its way to the others: a page that
 * ends without a word would offer it once more.
 */
export const saveDelayMs = (text: string): number => (text ? 400 : 100);

/** Where a draft is being written in this tab. */
interface Field {
  read: () => string;
  write: (text: string) => void;
}

const fields = new Map<string, Field>();
/** One for all of them, once there is a field. */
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
    // nobody has sent it: newer ones have pushed it out
    if (!now && after.size === MAX_DRAFTS) continue;
    // what was typed here since is newer
    if (!isSameRecord(old, now) && keptOf(read()) === (old?.t ?? "")) write(now?.t ?? "");
  }
}

/** Saves it; where there is no room for it, the page asks before it closes. */
export function keepDraft(chatId: string, text: string, rest?: DraftRest): void {
  saveDraft(chatId, text, rest);
  askBeforeClosing(`draft ${chatId}`, !cachesFrozen() && readDraft(chatId) !== keptOf(text));
}

/** Puts words that come back above whatever was written since, also where that is on the screen. */
export function returnToDraft(chatId: string, text: string, { answered, ranges }: DraftRest = {}): void {
  const field = fields.get(chatId);
  const written = field ? field.read() : readDraft(chatId);
  // a page that ended without a word has left them there as well
  if (!text || written.trim() === text.trim()) return;
  const both = written.trim() ? `${text}\n${written}` : text;
  const below = readWholeDraft(chatId);
  const known = (below.text === written && below.ranges) || [];
  const moved = known.map((range) => ({ ...range, offset: range.offset + text.length + 1 }));
  keepDraft(chatId, both, {
    ...below,
    answered: answered ?? below.answered,
    ranges: [...(ranges ?? []), ...moved],
  });
  field?.write(both);
}

/** Shows in a field what another tab makes of its draft, until undone: what was sent there would be sent once more. */
export function followDraft(chatId: string, field: Field): () => void {
  if (!isListening && typeof window !== "undefined") listen(window, "storage", hearOtherTab);
  isListening = true;
  fields.set(chatId, field);
  return () => {
    if (fields.get(chatId) === field) fields.delete(chatId);
  };
}
