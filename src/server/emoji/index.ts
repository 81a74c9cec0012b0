/** The service's own pictures and animations of standard emoji. */
export { emojiImageUrl, loadEmojiAnimation } from "./animations";
