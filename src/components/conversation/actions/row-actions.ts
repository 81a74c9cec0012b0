import type { RowActions } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/window";

const later = () => {};

/** What the rows of one window can do. What does nothing yet has no control that leads to it. */
export function createRowActions(state: WindowState): RowActions {
  return {
    openMenu: (key, at) => state.open({ kind: "message-menu", key, at }),
    reply(key, quote) {
      state.composer.set((held) => ({ ...held, editing: null, replyTo: { key, ...(quote && { quote }) } }));
      // a closing menu lets go of the focus a frame later
      const focus = () => state.field.current?.focus();
      focus();
      requestAnimationFrame(() => requestAnimationFrame(focus));
    },
    jumpTo: (messageId) => state.feed.current?.jumpTo(messageId),
    react: later,
    openMedia: later,
    play: later,
    press: later,
    select: later,
    openProfile: later,
    toggleTranslation: later,
    transcribe: later,
    playSound: later,
    openOrigin: later,
  };
}
