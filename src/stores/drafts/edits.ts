import { nextPaint } from "@/platform/after-paint";
import { actForEndedPage, pageId } from "@/platform/last-run";
import type { CustomEmojiRange } from "@/platform/markup";
import { findStored, readStored, writeStored } from "@/platform/storage";
import { cachesFrozen } from "@/server/cache";

/** In the tab's storage, and for the time after the tab in that of all. */
const PREFIX = "velk:edit:";

/** New words for something that the server has, for as long as they are being written. */
export interface HalfEdit {
  /** The message's id; of one that is still under way its key. */
  id: string;
  text: string;
  ranges: readonly CustomEmojiRange[];
}

interface StoredEdit extends HalfEdit {
  /** Whoever writes them: other tabs would begin to change the same message. */
  page?: string;
  /** When they last changed, ms since the epoch. */
  at?: number;
  /** Only in the tab's storage: they lie in that of all, too, where another tab may have taken them. */
  isShared?: boolean;
}

function parse(stored: string | null): StoredEdit | null {
  try {
    const edit: unknown = JSON.parse(stored ?? "null");
    const isEdit = typeof edit === "object" && edit && "id" in edit && "text" in edit && "ranges" in edit;
    return isEdit ? (edit as StoredEdit) : null;
  } catch {
    return null;
  }
}

/** One entry a page: no tab writes over another's. */
const sharedKey = (place: string, page = pageId): string => `${PREFIX}${place}:${page}`;

interface SharedEdit {
  key: string;
  stored: string | null;
  edit: StoredEdit;
  page: string;
}

/** What this and other tabs have kept, the latest first. Earlier clients had one entry for all tabs. */
function findShared(place: string): SharedEdit[] {
  const found = findStored(PREFIX + place).flatMap((key) => {
    const stored = readStored(key);
    const edit = parse(stored);
    const page = edit?.page;
    return page && [PREFIX + place, sharedKey(place, page)].includes(key)
      ? [{ key, stored, edit, page }]
      : [];
  });
  return found.sort((a, b) => (b.edit.at ?? 0) - (a.edit.at ?? 0));
}

/** They outlive a page that is loaded anew, and their tab; null when they were sent or given up. */
export function keepEdit(place: string, edit: HalfEdit | null): void {
  if (cachesFrozen()) return;
  const kept: StoredEdit | null = edit && { ...edit, page: pageId, at: Date.now(), isShared: undefined };
  const text = kept && JSON.stringify(kept);
  writeStored(sharedKey(place), text, "account");
  const isShared = readStored(sharedKey(place)) === text;
  try {
    if (kept) sessionStorage.setItem(PREFIX + place, JSON.stringify({ ...kept, isShared }));
    else sessionStorage.removeItem(PREFIX + place);
  } catch {
    // full or forbidden: they stand until the page closes
  }
}

/** What was being written in this tab, unless another one has gone on with it. */
export function leftEdit(place: string): HalfEdit | null {
  let edit: StoredEdit | null = null;
  try {
    edit = parse(sessionStorage.getItem(PREFIX + place));
  } catch {
    // forbidden
  }
  if (!edit) return null;
  const shared = findShared(place).find(({ page }) => page === edit.page);
  const left = edit.isShared && !shared ? null : edit;
  // it is this page's from now on
  if (shared) writeStored(shared.key, null);
  keepEdit(place, left);
  return left;
}

/**
 * Gives what a tab has left that was closed since, until undone; to one tab only, and to none that has words of its own.
 * What several have left comes back one at a time, the next when the place is opened again.
 */
export function inheritEdit(place: string, take: (edit: HalfEdit) => void): () => void {
  let isWanted = true;
  const look = async () => {
    let taken: HalfEdit | undefined;
    for (const { key, stored, edit, page } of isWanted ? findShared(place) : []) {
      await actForEndedPage(page, async () => {
        if (readStored(key) !== stored) return;
        // several tabs may have left the same words
        const isSame = taken?.id === edit.id && taken.text === edit.text;
        const isFree = isWanted && readStored(sharedKey(place)) === null;
        if (taken ? !isSame : !isFree) return;
        writeStored(key, null);
        if (taken) return;
        taken = edit;
        keepEdit(place, edit);
        take(edit);
      });
    }
  };
  // nobody who opens a chat waits for it
  void nextPaint().then(look);
  return () => {
    isWanted = false;
  };
}
