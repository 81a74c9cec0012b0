import { readStoredJson, writeStored } from "@/platform/storage";

const STORAGE_KEY = "sticker-usage";
const MOST_KEPT = 200;

/** How often each sticker was sent from this device. */
export function readStickerUses(): Record<string, number> {
  const stored = readStoredJson(STORAGE_KEY);
  return typeof stored === "object" && stored !== null ? (stored as Record<string, number>) : {};
}

/** Counts a sticker that was sent. */
export function noteStickerUse(id: string): void {
  const uses = readStickerUses();
  uses[id] = (uses[id] ?? 0) + 1;
  // the sticker just sent always stays: else a new one could never get past two hundred old ones
  const leastUsed = Object.entries(uses)
    .filter(([known]) => known !== id)
    .sort(([, a], [, b]) => a - b);
  const excess = Object.keys(uses).length - MOST_KEPT;
  for (const [old] of leastUsed.slice(0, Math.max(0, excess))) delete uses[old];
  writeStored(STORAGE_KEY, JSON.stringify(uses), "account");
}
