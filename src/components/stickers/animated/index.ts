export { attachLottie, holdAnimatedStickers, renderLottieOffscreen } from "./attach";
export { CustomEmoji } from "./CustomEmoji";
export { isMp4Url, isTgsUrl, isWebmUrl } from "./kinds";
export { StickerView } from "./StickerView";
