import { readStored, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import type { Sticker, StickerPack } from "@/server/api/records";
import { invalidateCustomEmojiIndex, invalidateStickerIndex } from "./indexes";

/** In place of a pack's id: the stickers sent last. */
export const RECENT = "__recent__";
const PACK_KEY = "velk:picker-pack";
const MOST_RECENT = 30;

/** What the panel showed last, so that it stands at once when it opens again. Lives for the run. */
interface PackMemory {
  packs: readonly StickerPack[] | null;
  lastPackId: string | null;
  stickers: Map<string, readonly Sticker[]>;
}
export const stickerPickerCache: PackMemory = {
  packs: null,
  lastPackId: readStored(PACK_KEY),
  stickers: new Map(),
};

/** Remembers the chosen pack, or RECENT, for the next run too. */
export function rememberPack(id: string): void {
  stickerPickerCache.lastPackId = id;
  writeStored(PACK_KEY, id, "account");
}

/** Puts a sent sticker first among the recent ones, until the server's list comes. */
export function rememberPickedSticker(sticker: Sticker): void {
  const others = (stickerPickerCache.stickers.get(RECENT) ?? []).filter(({ id }) => id !== sticker.id);
  stickerPickerCache.stickers.set(RECENT, [sticker, ...others].slice(0, MOST_RECENT));
}

/** Rises with each change that is told: a panel that is open asks anew, and what was asked before is out of date. */
export const packChanges = createStore(0);

/** Lets the panel load its packs anew, and open on this one. */
export function forgetStickerPacks(packId?: string): void {
  stickerPickerCache.packs = null;
  if (packId !== undefined) {
    stickerPickerCache.stickers.delete(packId);
    stickerPickerCache.lastPackId = packId;
  }
  packChanges.set((count) => count + 1);
}

/**
 * For every place that makes, fills, saves, removes or deletes packs: what was built from them is built anew, or
 * suggestions would offer stickers that can't be sent.
 */
export function tellPacksChanged(packId?: string): void {
  stickerPickerCache.packs = null;
  if (packId !== undefined) stickerPickerCache.stickers.delete(packId);
  invalidateStickerIndex();
  invalidateCustomEmojiIndex();
  packChanges.set((count) => count + 1);
}
