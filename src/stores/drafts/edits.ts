import type { CustomEmojiRange } from "@/platform/markup";
import { cachesFrozen } from "@/server/cache";

/** Of this tab only: another one would begin to change the same message. */
const PREFIX = "velk:edit:";

/** New words for something that the server has, for as long as they are being written. */
export interface HalfEdit {
  /** The message's id; of one that is still under way its key. */
  id: string;
  text: string;
  ranges: readonly CustomEmojiRange[];
}

const isEdit = (value: unknown): value is HalfEdit =>
  typeof value === "object" && value !== null && "id" in value && "text" in value && "ranges" in value;

/** They outlive a page that is loaded anew; null when they were sent or given up. */
export function keepEdit(place: string, edit: HalfEdit | null): void {
  if (cachesFrozen()) return;
  try {
    if (edit) sessionStorage.setItem(PREFIX + place, JSON.stringify(edit));
    else sessionStorage.removeItem(PREFIX + place);
  } catch {
    // full or forbidden: they stand until the page closes
  }
}

export function leftEdit(place: string): HalfEdit | null {
  try {
    const edit: unknown = JSON.parse(sessionStorage.getItem(PREFIX + place) ?? "null");
    return isEdit(edit) ? edit : null;
  } catch {
    return null;
  }
}
