import { actForEndedPage, pageId } from "@/platform/last-run";
import type { CustomEmojiRange } from "@/platform/markup";
import { readStored, writeStored } from "@/platform/storage";
import { cachesFrozen } from "@/server/cache";

/** In the tab's storage, and for the time after the tab in that of all. */
const PREFIX = "velk:edit:";

/** New words for something that the server has, for as long as they are being written. */
export interface HalfEdit {
  /** The message's id; of one that is still under way its key. */
  id: string;
  text: string;
  ranges: readonly CustomEmojiRange[];
  /** Whoever writes them: other tabs would begin to change the same message. */
  page?: string;
}

function parse(stored: string | null): HalfEdit | null {
  try {
    const edit: unknown = JSON.parse(stored ?? "null");
    const isEdit = typeof edit === "object" && edit && "id" in edit && "text" in edit && "ranges" in edit;
    return isEdit ? (edit as HalfEdit) : null;
  } catch {
    return null;
  }
}

/** They outlive a page that is loaded anew, and their tab; null when they were sent or given up. */
export function keepEdit(place: string, edit: HalfEdit | null): void {
  if (cachesFrozen()) return;
  const key = PREFIX + place;
  const text = edit && JSON.stringify({ ...edit, page: pageId });
  if (edit || parse(readStored(key))?.page === pageId) writeStored(key, text, "account");
  try {
    if (text) sessionStorage.setItem(key, text);
    else sessionStorage.removeItem(key);
  } catch {
    // full or forbidden: they stand until the page closes
  }
}

/** What was being written in this tab. */
export function leftEdit(place: string): HalfEdit | null {
  let edit: HalfEdit | null = null;
  try {
    edit = parse(sessionStorage.getItem(PREFIX + place));
  } catch {
    // forbidden
  }
  if (edit) keepEdit(place, edit);
  return edit;
}

/** Gives what a tab has left that was closed since, until undone; to one tab only. */
export function inheritEdit(place: string, take: (edit: HalfEdit) => void): () => void {
  const stored = readStored(PREFIX + place);
  const edit = parse(stored);
  let isWanted = edit?.page !== pageId;
  if (edit?.page && isWanted) {
    void actForEndedPage(edit.page, async () => {
      if (!isWanted || readStored(PREFIX + place) !== stored) return;
      keepEdit(place, edit);
      take(edit);
    });
  }
  return () => {
    isWanted = false;
  };
}
