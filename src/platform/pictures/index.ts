/** Pictures on this device: made smaller, encoded, named after what they became, zoomed by hand. */
export { compressImage } from "./compress";
export { createSurface, encodeCanvas, renameFile } from "./encode";
export { compressOnce } from "./once";
export { limit, middleOf, type Placement, pinchDistance, zoomAbout } from "./zoom";
