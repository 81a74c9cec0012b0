/*
 * Checks both ways for an unsent text: back into its draft, or into the toast for lost words.
 */
import { afterEach, expect, it, vi } from "vitest";
import { toasts } from "@/platform/toast";
import { readDraft, saveDraft } from "@/stores/drafts";
import { returnOrShow } from ".";

afterEach(() => void vi.unstubAllGlobals());

it("shows the words that their draft has no room for, and only those", () => {
  const storage = new Map<string, string>();
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
  // With 9,990 characters there, the 17 of the next text don't fit.
  saveDraft("full", "x".repeat(9_990));
  returnOrShow("full", "not a word may go");
  returnOrShow("empty", "back again");
  expect(readDraft("empty")).toBe("back again");
  // Exactly one toast, holding only the refused text.
  expect(toasts.get()).toMatchObject([{ text: "Не отправлено", description: "not a word may go" }]);
});
