import type { ConfirmOptions } from "./ConfirmDialog";

const openQuestions = new Set<string>();

/**
 * Asks a yes-or-no question over whatever is on screen; the texts are already translated. A question that is open
 * already gets a no: while the dialog's code loads people press again, and what they confirm must happen once.
 */
export async function askConfirm(question: string, options: ConfirmOptions = {}): Promise<boolean> {
  if (openQuestions.has(question)) return false;
  openQuestions.add(question);
  try {
    const { showConfirm } = await import("./ConfirmDialog");
    return await showConfirm(question, options);
  } catch {
    // the dialog's code didn't load (offline after an update): the browser's own asks the same
    return window.confirm(question);
  } finally {
    openQuestions.delete(question);
  }
}
