import type { PackKind, Sticker, StickerPack } from "@/server/api/records";
import { getMyPacks, getPackContents } from "./packs";
import { normalizeKeyword } from "./searching";

/** An index that lacks a pack, since loading that failed, is built anew after this time. */
const RETRY_MS = 30_000;

/** A sticker that a typed word or emoji can find. */
export interface StickerIndexEntry {
  id: string;
  file_url: string;
  emoji: string | undefined;
  /** Normalised; empty when the sticker has none. */
  keyword: string;
  pack: string;
}

/** A custom emoji that stands for a standard one. */
export interface CustomEmojiEntry {
  id: string;
  file_url: string;
  emoji: string;
  repaint: boolean;
  pack: string;
}

interface Index<Entry> {
  load(): Promise<readonly Entry[]>;
  invalidate(): void;
}

/** An index over all the user's packs of one kind, in pack order. Built at the first use; never fails. */
function createIndex<Entry>(
  kind: PackKind,
  toEntry: (sticker: Sticker, pack: StickerPack) => Entry | null,
): Index<Entry> {
  interface Build {
    entries: Promise<readonly Entry[]>;
    goodUntil: number;
  }
  let latest: Build | undefined;

  const collect = async (build: Build): Promise<readonly Entry[]> => {
    try {
      const packs = (await getMyPacks()).filter(
        (pack) => (pack.kind === "emoji" ? "emoji" : "sticker") === kind,
      );
      const contents = await getPackContents(packs);
      if (contents.some(({ failure }) => failure)) build.goodUntil = Date.now() + RETRY_MS;
      return contents
        .flatMap(({ pack, stickers }) => stickers.map((sticker) => toEntry(sticker, pack)))
        .filter((entry) => entry !== null);
    } catch {
      build.goodUntil = Date.now() + RETRY_MS;
      return [];
    }
  };

  return {
    load() {
      if (latest && Date.now() < latest.goodUntil) return latest.entries;
      const build: Build = { entries: Promise.resolve([]), goodUntil: Number.POSITIVE_INFINITY };
      build.entries = collect(build);
      latest = build;
      return build.entries;
    },
    invalidate() {
      latest = undefined;
    },
  };
}

const stickers = createIndex<StickerIndexEntry>("sticker", ({ id, file_url, emoji, keyword }, pack) =>
  keyword || emoji
    ? { id, file_url, emoji: emoji || undefined, keyword: normalizeKeyword(keyword ?? ""), pack: pack.id }
    : null,
);
const customEmoji = createIndex<CustomEmojiEntry>("emoji", ({ id, file_url, emoji, repaint }, pack) =>
  emoji ? { id, file_url, emoji, repaint: repaint === true, pack: pack.id } : null,
);

export const loadStickerIndex = stickers.load;
export const invalidateStickerIndex = stickers.invalidate;
export const loadCustomEmojiIndex = customEmoji.load;
export const invalidateCustomEmojiIndex = customEmoji.invalidate;
