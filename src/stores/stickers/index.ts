/** The user's packs of stickers and custom emoji: what they hold, what typing finds in them, what was sent last. */
export {
  areEmojiPacksComing,
  type EmojiPack,
  type EmojiPackItem,
  emojiPacks,
  loadEmojiPacks,
} from "./emoji-packs";
export {
  type CustomEmojiEntry,
  invalidateCustomEmojiIndex,
  invalidateStickerIndex,
  loadCustomEmojiIndex,
  loadStickerIndex,
  type StickerIndexEntry,
} from "./indexes";
export {
  forgetStickerPacks,
  packChanges,
  RECENT,
  rememberPack,
  rememberPickedSticker,
  stickerPickerCache,
  tellPacksChanged,
} from "./memory";
export { getMyPacks, isOwnPack } from "./packs";
export { customEmojiFor, lastWord, searchStickers, trailingEmoji } from "./searching";
export { noteStickerUse } from "./usage";
