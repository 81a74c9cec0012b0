/** Pictures on this device: made smaller, encoded, named after what they became. */
export { compressImage } from "./compress";
export { createSurface, encodeCanvas, renameFile } from "./encode";
