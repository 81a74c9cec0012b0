import type { Point } from "@/components/conversation/row";
import type { OverlayParts } from "@/components/conversation/window";
import { MessageMenu } from "./MessageMenu";

/** Everything that this folder opens over the chat: a kind here, its part below. */
export type ActionOverlay = { kind: "message-menu"; key: string; at?: Point };

export const actionOverlays: OverlayParts<ActionOverlay> = {
  "message-menu": MessageMenu,
};
