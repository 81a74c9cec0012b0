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

/** Loads the user's packs of custom emoji. Fails if one couldn't be had: that one keeps what was known of it. */
export async function loadEmojiPacks(): Promise<void> {
  newest += 1;
  const own = newest;
  const packs = (await getMyPacks()).filter(({ kind }) => kind === "emoji");
  const contents = await getPackContents(packs);
  const known = new Map(emojiPacks.get().map(({ id, items }) => [id, items]));
  const loaded = contents.map(({ pack, stickers, failure }) => ({
    id: pack.id,
    name: pack.name,
    mine: isOwnPack(pack),
    items: (failure ? known.get(pack.id) : undefined) ?? stickers.map(toItem),
  }));
  // an older answer must not bring back an emoji that was deleted since
  if (own === newest) emojiPacks.set(loaded);
  isLoaded = true;
  const failed = contents.find(({ failure }) => failure);
  if (failed) throw failed.failure;
}
