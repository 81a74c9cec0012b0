/** The composer's panel: emoji, stickers, sounds and actions, each found, chosen and kept there. */
import { lazyPart } from "@/platform/lazy";
import { PanelGround } from "./PanelGround";
import type { StickerPickerProps } from "./StickerPicker";

export type { StickerPickerProps } from "./StickerPicker";
export type { SoundsToChoose } from "./sounds/SoundsTab";

export const StickerPicker = lazyPart<StickerPickerProps>(() => import("./StickerPicker"), PanelGround);
