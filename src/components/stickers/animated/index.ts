export { attachLottie, holdAnimatedStickers, renderLottieOffscreen } from "./attach";
export { CustomEmoji, type CustomEmojiProps } from "./CustomEmoji";
export { isMp4Url, isTgsUrl, isWebmUrl } from "./kinds";
export { StickerView, type StickerViewProps } from "./StickerView";
