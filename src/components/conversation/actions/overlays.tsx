import type { Point } from "@/components/conversation/row";
import type { OverlayParts, OverlayProps } from "@/components/conversation/window";
import { lazySheet } from "@/platform/lazy";

/** Everything that this folder opens over the chat: a kind here, its part below. */
export type ActionOverlay =
  /** At the pointer; without a place around the lifted message. */
  | { kind: "message-menu"; key: string; at?: Point }
  | { kind: "reactions"; key: string }
  /** Something to do to who wrote it. */
  | { kind: "action"; key: string }
  | { kind: "select-text"; key: string }
  | { kind: "viewers"; key: string }
  /** A picture among the others of the chat; `url` is where the page has it. */
  | { kind: "pictures"; key: string; url?: string }
  /** Under its button in the header. */
  | { kind: "chat-menu"; at: Point; key?: never }
  | (AboutSeveral & ({ kind: "forward" } | { kind: "delete-question" }));

interface AboutSeveral {
  key?: never;
  keys: readonly string[];
}

const MessageMenu = lazySheet<OverlayProps<ActionOverlayOf<"message-menu">>>(
  () => import("./menu/MessageMenu"),
);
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

export type ActionOverlayOf<Kind extends ActionOverlay["kind"]> = Extract<ActionOverlay, { kind: Kind }>;
