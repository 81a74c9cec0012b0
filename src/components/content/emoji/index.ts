/** Standard emoji in texts: which of them have pictures, how they are found, drawn and played. */
export { emojiImageUrl, loadEmojiAnimation } from "@/server/emoji";
export { AnimatedEmoji, type AnimatedEmojiProps } from "./AnimatedEmoji";
export { renderInlineEmoji } from "./inline";
export { detectBigEmoji, emojiAssetCode, emojiRegex, hasEmoji, NOTO_EMOJI_CODES } from "./matching";
export { loadNotoPicker, type NotoPickerGroup, type NotoPickerRow } from "./picker";
