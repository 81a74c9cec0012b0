import { createStore } from "@/platform/store";

export const isTranslatorOpen = createStore(false);

/** Opens the translator from anywhere: with a text to translate it, without one where the user left off. */
export function openTranslator(text = ""): void {
  isTranslatorOpen.set(true);
  if (!text.trim()) return;
  import("./translating").then(
    ({ translateGiven }) => translateGiven(text),
    () => {}, // the dialog's own code can't be loaded either, and the user is told there
  );
}
