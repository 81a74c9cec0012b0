import { useEffect, useState } from "react";
import { NOTO_EMOJI_CODES } from "@/components/content/emoji";
import { after } from "@/platform/cleanup";
import { readStoredJson, writeStored } from "@/platform/storage";

const STORAGE_KEY = "velk:emoji-recent";
const MOST_KEPT = 32;
/** A quick next press is meant for the same emoji: it must still be where it was. */
const REORDER_AFTER_MS = 1000;

/** Codes of the emoji picked last, the newest first. */
function readRecentEmoji(): string[] {
  const stored = readStoredJson(STORAGE_KEY);
  // whatever else lies there has no picture
  return Array.isArray(stored) ? stored.slice(0, MOST_KEPT).filter((code) => NOTO_EMOJI_CODES.has(code)) : [];
}

function rememberRecentEmoji(code: string): void {
  const others = readRecentEmoji().filter((known) => known !== code);
  writeStored(STORAGE_KEY, JSON.stringify([code, ...others].slice(0, MOST_KEPT)), "account");
}

/** The recent emoji as they are shown, and what puts a picked one first among them. */
export function useRecentEmoji(): [recent: readonly string[], remember: (code: string) => void] {
  const [recent, setRecent] = useState(readRecentEmoji);
  const [timer] = useState(() => ({ stop: () => {} }));
  useEffect(() => () => timer.stop(), [timer]);
  const remember = (code: string) => {
    rememberRecentEmoji(code);
    timer.stop();
    timer.stop = after(REORDER_AFTER_MS, () => setRecent(readRecentEmoji()));
  };
  return [recent, remember];
}
