import { readStored, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import type { Sticker, StickerPack } from "@/server/api/records";
import { invalidateCustomEmojiIndex, invalidateStickerIndex } from "./indexes";

/** In place of a pack's id: the stickers sent last. */
export const RECENT = "__recent__";
const PACK_KEY = "velk:picker-pack";
const MOST_RECENT = 30;

/** What the sticker panel showed last, so that it opens with that at once. In memory for this run. */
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

/** Rises with each change of packs: an open panel loads anew, and drops answers from before. */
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
 * Call it wherever packs are made, filled, saved, removed or deleted: else suggestions would still offer stickers that
 * can't be sent.
 */
export function tellPacksChanged(packId?: string): void {
  stickerPickerCache.packs = null;
  if (packId !== undefined) stickerPickerCache.stickers.delete(packId);
  invalidateStickerIndex();
  invalidateCustomEmojiIndex();
  packChanges.set((count) => count + 1);
}
