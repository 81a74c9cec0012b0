import type { ConfirmOptions } from "./ConfirmDialog";

/** Asks a yes-or-no question over whatever is on screen; the texts are already translated. */
export async function askConfirm(question: string, options: ConfirmOptions = {}): Promise<boolean> {
  try {
    const { showConfirm } = await import("./ConfirmDialog");
    return await showConfirm(question, options);
  } catch {
    // the dialog's code didn't load (offline after an update): the browser's own asks the same
    return window.confirm(question);
  }
}
