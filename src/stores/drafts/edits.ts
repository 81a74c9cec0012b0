import { nextPaint } from "@/platform/after-paint";
import { newUuid } from "@/platform/ids";
import { actForEndedPage, pageId } from "@/platform/last-run";
import type { CustomEmojiRange } from "@/platform/markup";
import { findStored, readStored, writeStored } from "@/platform/storage";
import { cachesFrozen } from "@/server/cache";

/** Edits lie in the tab's session storage, and in local storage for the time after the tab has closed. */
const PREFIX = "velk:edit:";

/** The unfinished new text of a message or post. */
export interface HalfEdit {
  /** The message's id, or its key while the server doesn't have it yet. */
  id: string;
  text: string;
  ranges: readonly CustomEmojiRange[];
}

interface StoredEdit extends HalfEdit {
  /** The page that writes the edit: while it runs, no other tab may go on with it. */
  page?: string;
  /** When the edit last changed, ms since the epoch. */
  at?: number;
  /** Set in session storage only: local storage got a copy, and if that is gone, another tab has taken the edit. */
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

/** The edits that this and other tabs have stored, the latest first. Earlier clients had one entry for all tabs. */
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

/** Stores an edit, so that it outlives a reload and its tab; null when it was sent or given up. */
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
    // full or forbidden: only local storage may have the edit
  }
}

/**
 * Makes room for another edit of this tab: the stored one is left as if by a closed tab, for `inheritEdit` to find.
 * False when there is none, or no room for it.
 */
export function putOffEdit(place: string): boolean {
  const edit = parse(readStored(sharedKey(place)));
  if (!edit || cachesFrozen()) return false;
  const page = newUuid();
  // the last in turn: its message may be gone, and it would come before all others each time
  const text = JSON.stringify({ ...edit, page, at: 0 });
  // removed first: a full storage has room for one of them only
  keepEdit(place, null);
  writeStored(sharedKey(place, page), text, "account");
  if (readStored(sharedKey(place, page)) === text) return true;
  keepEdit(place, edit);
  return false;
}

/** The edit that this tab's last page left, unless another tab has taken it. */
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
  // `keepEdit` stores it under this page's id
  if (shared) writeStored(shared.key, null);
  keepEdit(place, left);
  return left;
}

/**
 * Hands over the edit that a closed tab has left, until undone; to one tab only, and to none with an edit of its own.
 * Of several edits the latest comes first, the next when the place is opened again.
 */
export function inheritEdit(place: string, take: (edit: HalfEdit) => void): () => void {
  let isWanted = true;
  const look = async () => {
    let taken: HalfEdit | undefined;
    for (const { key, stored, edit, page } of isWanted ? findShared(place) : []) {
      await actForEndedPage(page, async () => {
        if (readStored(key) !== stored) return;
        // several tabs may have left the same edit: it would come back once for each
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
  // after the first paint: opening a chat mustn't wait for this
  void nextPaint().then(look);
  return () => {
    isWanted = false;
  };
}
