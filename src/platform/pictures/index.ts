/** Pictures on this device: made smaller, encoded, named after what they became, kept at hand, zoomed. */
export { hideBrokenPictures } from "./broken";
export { compressImage } from "./compress";
export { createSurface, encodeCanvas, renameFile } from "./encode";
export { compressOnce } from "./once";
export { keepPicture } from "./recent";
export { limit, middleOf, type Placement, pinchDistance, zoomAbout } from "./zoom";
