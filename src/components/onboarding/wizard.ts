import { api } from "@/lib/api";
import { readCache, writeCache } from "@/lib/cache";
import { currentLanguage, type Language, setLanguage, translate } from "@/lib/i18n";
import { createStore } from "@/lib/store";
import { toast } from "@/lib/toast";

export type WizardStep = "language" | "theme" | "aura" | "email";

interface WizardState {
  step: WizardStep;
  auraColor: string | null;
}
const START: WizardState = { step: "language", auraColor: null };

/** Not kept in the page: choosing a language builds the page anew, at whatever step one is by then. */
export const wizard = createStore<WizardState>(START);

export const updateWizard = (changes: Partial<WizardState>): void =>
  wizard.set((state) => ({ ...state, ...changes }));
export const resetWizard = (): void => wizard.set(START);

/** Speaks the language at once, and tells the account: else the chat page would go back to the account's old one. */
export async function chooseLanguage(language: Language): Promise<void> {
  setLanguage(language);
  try {
    const { id } = await api.getProfile();
    if (currentLanguage() !== language) return; // chosen anew meanwhile
    await api.updateProfile(id, { language });
    const cached = readCache("user");
    if (cached?.id === id) writeCache("user", { ...cached, language });
  } catch {
    toast.error(translate("Не удалось сохранить"));
  }
}
