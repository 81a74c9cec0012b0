/*
 * Assigns a component to each kind of overlay that the message actions open, with its module
 * imported through `lazySheet` rather than along with the chat.
 */
import type { ActionOverlay, OverlayParts, OverlayProps } from "@/components/conversation/state";
import { lazySheet } from "@/platform/lazy";

/**
 * Stands outside the table because `prefetchMenu` must load the same component that the table
 * shows.
 */
const MessageMenu = lazySheet<OverlayProps<"message-menu">>(() => import("./menu/MessageMenu"));
/** A finger that holds a message waits for nothing. */
export const prefetchMenu = (): void => void MessageMenu.prefetch();

export const actionOverlays: OverlayParts<ActionOverlay> = {
  action: lazySheet(() => import("./sheets/ActionAtSender")),
  "chat-menu": lazySheet(() => import("./chat-menu/ChatHeaderMenu")),
  "message-menu": MessageMenu,
  reactions: lazySheet(() => import("./sheets/Reactions")),
  "select-text": lazySheet(() => import("./sheets/SelectText")),
  viewers: lazySheet(() => import("./sheets/Viewers")),
  pictures: lazySheet(() => import("./sheets/Pictures")),
  forward: lazySheet(() => import("./sheets/Forward")),
  "delete-question": lazySheet(() => import("./sheets/DeleteQuestion")),
};
