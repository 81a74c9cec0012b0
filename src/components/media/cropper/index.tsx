import { lazySheet } from "@/platform/lazy";
import type { ImageCropperProps } from "./CropperLayer";

const CropperLayer = lazySheet<ImageCropperProps & { onClose: () => void }>(() => import("./CropperLayer"));

/** Cuts a picture to a fixed shape and width. Not for pictures that move: one frame would be left of them. */
export const ImageCropper = (props: ImageCropperProps) => (
  <CropperLayer {...props} onClose={props.onCancel} />
);
