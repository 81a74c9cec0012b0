import { plural } from "@/platform/i18n";
import { lazySheet } from "@/platform/lazy";

export { SavedImageTile } from "./SavedImageTile";
export { saveViewedImage } from "./save-viewed-image";

/** The pictures that somebody keeps in their profile. */
export const SavedGallery = lazySheet(() => import("./SavedGallery"));

export const photoCountText = (count: number): string => plural(count, "{n} фото", "{n} фото", "{n} фото");
