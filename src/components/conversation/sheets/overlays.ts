import type { OverlayParts } from "@/components/conversation/window";

/** Everything that this folder opens over the chat: a kind here, its part below. None yet. */
export type SheetOverlay = never;

export const sheetOverlays: OverlayParts<SheetOverlay> = {};
