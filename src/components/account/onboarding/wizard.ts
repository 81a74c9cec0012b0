import { currentLanguage, type Language, setLanguage, translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { changeProfile, loadOwnProfile, ownProfile } from "@/stores/profile";
import { syncActiveThemeFromServer, themeChoices } from "@/stores/theme";

export type WizardStep = "language" | "theme" | "aura" | "email";

interface WizardState {
  step: WizardStep;
  /** A language was chosen here: the account's old one doesn't count any more. */
  hasLanguage: boolean;
  auraColor: string | null;
}

/** Not kept in the page: choosing a language builds the page anew, at whatever step one is by then. */
export const wizard = createStore<WizardState>({ step: "language", hasLanguage: false, auraColor: null });

export const updateWizard = (changes: Partial<WizardState>): void =>
  wizard.set((state) => ({ ...state, ...changes }));

/**
 * The fresh own record, on which every change of a setting builds. What the account has chosen elsewhere holds here too,
 * unless it is chosen anew.
 */
export async function loadProfile(): Promise<void> {
  const choices = themeChoices();
  const profile = await loadOwnProfile(() => !wizard.get().hasLanguage);
  void syncActiveThemeFromServer(profile?.active_theme, choices);
}

/** Speaks the language at once, and tells the account: else the chat page would go back to the account's old one. */
export async function chooseLanguage(language: Language): Promise<void> {
  updateWizard({ hasLanguage: true });
  setLanguage(language);
  if (!ownProfile.get()) await loadProfile().catch(() => {});
  if (currentLanguage() !== language) return; // chosen anew meanwhile
  if ((await changeProfile("language", language)) === "refused")
    toast.error(translate("Не удалось сохранить"));
}
