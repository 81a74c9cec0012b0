import { lazyScreen } from "@/components/kit";

export { AdultBadge, AdultPackNotice } from "./AdultLock";
export { packCoverUrl } from "./cover";
export { removePack, sharePack, tellRemoved } from "./handling";
export { LinkedPackPage, openedByLink, PackHead } from "./linked";
export { PackRow } from "./PackRow";
export { countItems } from "./texts";

/** The page /stp/:id. */
export const StickerPackPage = lazyScreen(() => import("./StickerPackPage"));
/** The page /profile/stickerpacks. */
export const ProfileStickerPacks = lazyScreen(() => import("./ProfileStickerPacks"));
