const NO_TEXT_TYPES = new Set([
  ...["button", "checkbox", "color", "file", "hidden", "image", "radio", "range", "reset", "submit"],
]);

export const isTextField = (target: EventTarget | null): target is HTMLElement =>
  target instanceof HTMLTextAreaElement ||
  (target instanceof HTMLInputElement && !NO_TEXT_TYPES.has(target.type));

/** Whether somebody may be writing: what draws the page anew would take the text away. */
export function isTextFocused(): boolean {
  const focused = typeof document === "undefined" ? null : document.activeElement;
  return Boolean(focused && (isTextField(focused) || (focused as HTMLElement).isContentEditable));
}
