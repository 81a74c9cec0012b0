import { NOTO_EMOJI_CODES } from "@/components/content/emoji";
import { readStoredJson, writeStored } from "@/platform/storage";

const STORAGE_KEY = "velk:emoji-recent";
const MOST_KEPT = 32;

/** Codes of the emoji picked last, the newest first. */
export function readRecentEmoji(): string[] {
  const stored = readStoredJson(STORAGE_KEY);
  // whatever else lies there has no picture
  return Array.isArray(stored) ? stored.slice(0, MOST_KEPT).filter((code) => NOTO_EMOJI_CODES.has(code)) : [];
}

export function rememberRecentEmoji(code: string): void {
  const others = readRecentEmoji().filter((known) => known !== code);
  writeStored(STORAGE_KEY, JSON.stringify([code, ...others].slice(0, MOST_KEPT)), "account");
}
