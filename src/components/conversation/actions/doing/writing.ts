import type { WindowState } from "@/components/conversation/state";
import { isTouchFirst } from "@/platform/host";
import { cutText } from "@/platform/text";

const LONGEST_QUOTE = 1000;

/** A closing menu lets go of the focus a frame later. */
function focusField({ field }: WindowState): void {
  const focus = () => field.current?.focus();
  focus();
  requestAnimationFrame(() => requestAnimationFrame(focus));
}

/** When what had the focus is gone. On touch devices the field would call the keyboard. */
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
