import type { ComponentType } from "react";
import { StickerPicker, type StickerPickerProps } from "@/components/stickers/picker";

/** What the panel beside the field shows; without it no button leads to it. */
export const stickerPicker: { Part: ComponentType<StickerPickerProps> | null } = { Part: StickerPicker };
