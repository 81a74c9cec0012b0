import { listen } from "@/platform/cleanup";
import { cachesFrozen } from "@/server/cache";
import { askBeforeClosing } from "@/stores/outgoing";
import { DRAFTS_KEY, draftsIn, keptOf, readDraft, saveDraft } from "./texts";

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
    const [old, text] = [before, after].map((drafts) => drafts.get(chatId)?.t ?? "") as [string, string];
    // what was typed here since is newer
    if (text !== old && keptOf(read()) === old) write(text);
  }
}

/** Saves it; where there is no room for it, the page asks before it closes. */
export function keepDraft(chatId: string, text: string): void {
  saveDraft(chatId, text);
  askBeforeClosing(`draft ${chatId}`, !cachesFrozen() && readDraft(chatId) !== keptOf(text));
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
