import type { OverlayParts } from "@/components/conversation/window";

/** Everything that this folder opens over the chat: a kind here, its part below. None yet. */
export type SecretOverlay = never;

export const secretOverlays: OverlayParts<SecretOverlay> = {};
