/** The service's own pictures and animations of standard emoji. */
export { type EmojiAnimation, emojiImageUrl, emojiLottieUrl, loadEmojiAnimation } from "./animations";
