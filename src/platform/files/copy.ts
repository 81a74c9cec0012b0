/**
 * Puts a text on the clipboard; fails with "copy failed" when the page isn't allowed to. A promise is handed to the
 * clipboard at once: some browsers refuse to copy a while after the press.
 */
export async function copyText(text: string | Promise<string>): Promise<void> {
  try {
    const { clipboard } = navigator;
    await (typeof text === "string"
      ? clipboard.writeText(text)
      : clipboard.write([new ClipboardItem({ "text/plain": text })]));
  } catch {
    // the clipboard API refuses pages without https and pages without the focus
    copyThroughField(await text);
  }
}

function copyThroughField(text: string): void {
  const focused = document.activeElement instanceof HTMLElement ? document.activeElement : null;
  const field = document.createElement("textarea");
  field.value = text;
  field.readOnly = true;
  field.setAttribute("aria-hidden", "true");
  field.style.cssText = "position: fixed; top: 0; left: 0; opacity: 0; pointer-events: none";
  // beside the focused element: an open dialog lets nothing outside of it take the focus
  if (focused && focused !== document.body) focused.after(field);
  else document.body.append(field);
  try {
    field.focus({ preventScroll: true });
    field.select();
    // without the focus the command copies something else, and still reports success
    const isCopied = document.activeElement === field && document.execCommand("copy");
    if (!isCopied) throw new Error("copy failed");
  } finally {
    field.remove();
    focused?.focus({ preventScroll: true });
  }
}
