import type { WindowState } from "@/components/conversation/state";

export function startSelection({ marks }: WindowState, key: string): void {
  // closes a phone's keyboard to make room for the bar; a focused row keeps the focus for the arrow keys
  const focused = document.activeElement;
  if (focused instanceof HTMLElement && !focused.matches(".msg-row")) focused.blur();
  marks.set((held) => ({ ...held, selection: new Set([key]) }));
}

export const endSelection = ({ marks }: WindowState): void =>
  marks.set((held) => (held.selection ? { ...held, selection: null } : held));

/** Takes a message into the selection, or out of it. */
export function select({ marks }: WindowState, key: string): void {
  marks.set((held) => {
    const selection = new Set(held.selection);
    if (!selection.delete(key)) selection.add(key);
    return { ...held, selection };
  });
}
