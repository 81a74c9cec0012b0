import type { ComponentType } from "react";
import { createStore, type Store } from "@/platform/store";
import { type Conversation, conversationOf } from "@/stores/conversation";
import { type ComposerState, composerOf, type FieldHandle } from "./composer";
import { type RowMarks, UNMARKED } from "./marks";
import type { Overlay } from "./overlays";
import { type FeedHandle, START_OF_VIEW, type ViewState } from "./view";

export interface OverlayProps<Kind extends Overlay["kind"] = Overlay["kind"]> {
  state: WindowState;
  overlay: Extract<Overlay, { kind: Kind }>;
  onClose: () => void;
}

/** The part that shows each kind of overlay. */
export type OverlayParts<Shown extends Overlay> = {
  [Kind in Shown["kind"]]: ComponentType<OverlayProps<Kind>>;
};

/** All that one window knows of itself. Made anew for each chat: whatever must live on stands in the stores. */
export interface WindowState {
  readonly chatId: string;
  readonly conversation: Conversation;
  readonly composer: Store<ComposerState>;
  readonly view: Store<ViewState>;
  readonly marks: Store<RowMarks>;
  /** The newest last. */
  readonly overlays: Store<readonly Overlay[]>;
  open(overlay: Overlay): void;
  close(kind: Overlay["kind"]): void;
  /** What the parts on the page let the others do; null while a part isn't there. */
  readonly feed: { current: FeedHandle | null };
  readonly field: { current: FieldHandle | null };
}

export function createWindowState(chatId: string): WindowState {
  const overlays = createStore<readonly Overlay[]>([]);
  const without = (kind: Overlay["kind"]) => overlays.get().filter((overlay) => overlay.kind !== kind);
  const conversation = conversationOf(chatId);
  return {
    chatId,
    conversation,
    composer: composerOf(conversation),
    view: createStore(START_OF_VIEW),
    marks: createStore(UNMARKED),
    overlays,
    open: (overlay) => overlays.set([...without(overlay.kind), overlay]),
    close: (kind) => overlays.set(without(kind)),
    feed: { current: null },
    field: { current: null },
  };
}
