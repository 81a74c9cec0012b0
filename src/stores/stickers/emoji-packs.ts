import { createStore } from "@/platform/store";
import type { Sticker } from "@/server/api/records";
import { getMyPacks, getPackContents, hadEmojiPacks, isOwnPack } from "./packs";

export interface EmojiPackItem {
  id: string;
  file_url: string;
  /** The standard emoji that it stands for; may be empty. */
  emoji: string;
  repaint: boolean;
}

/** One of the user's packs of custom emoji, as pickers show it. */
export interface EmojiPack {
  id: string;
  name: string;
  mine: boolean;
  items: EmojiPackItem[];
}

const toItem = ({ id, file_url, emoji, repaint }: Sticker): EmojiPackItem => ({
  id,
  file_url,
  emoji: emoji ?? "",
  repaint: repaint === true,
});

/** The last list that was loaded: what a picker shows at once. */
export const emojiPacks = createStore<readonly EmojiPack[]>([]);

let newest = 0;
let isLoaded = false;

/** Whether an empty picker should wait for packs: the last run knew some, and this one hasn't loaded them yet. */
export const areEmojiPacksComing = (): boolean => !isLoaded && hadEmojiPacks();

/** Loads the user's packs of custom emoji; one whose content can't be had is empty. */
export async function loadEmojiPacks(): Promise<readonly EmojiPack[]> {
  newest += 1;
  const own = newest;
  const packs = (await getMyPacks()).filter(({ kind }) => kind === "emoji");
  const loaded = (await getPackContents(packs)).map(({ pack, stickers }) => ({
    id: pack.id,
    name: pack.name,
    mine: isOwnPack(pack),
    items: stickers.map(toItem),
  }));
  // an older answer must not bring back an emoji that was deleted since
  if (own === newest) emojiPacks.set(loaded);
  isLoaded = true;
  return loaded;
}
