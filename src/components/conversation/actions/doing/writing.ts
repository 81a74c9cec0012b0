import type { WindowState } from "@/components/conversation/state";
import { isTouchFirst } from "@/platform/host";
import { cutText } from "@/platform/text";

const LONGEST_QUOTE = 1000;

/** Focuses the field again two frames later: a closing menu takes the focus away after the first call. */
function focusField({ field }: WindowState): void {
  const focus = () => field.current?.focus();
  focus();
  requestAnimationFrame(() => requestAnimationFrame(focus));
}

/** For when the focused element was removed. Not on touch devices, where it would open the keyboard. */
export function returnToField({ field }: WindowState): void {
  if (!isTouchFirst()) field.current?.focus();
}

export function reply(state: WindowState, key: string, quote?: string): void {
  const words = quote && cutText(quote, LONGEST_QUOTE);
  state.conversation.remember(key);
  state.composer.set((held) => ({
    ...held,
    editing: null,
    replyTo: { key, ...(words && { quote: words }) },
  }));
  focusField(state);
}

/** The field takes over: it shows the message's text and sends the change. */
export function edit(state: WindowState, key: string): void {
  state.conversation.remember(key);
  state.composer.set((held) => ({ ...held, editing: key }));
  focusField(state);
}
