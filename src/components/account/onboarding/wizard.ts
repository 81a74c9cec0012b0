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

/** Outside the page: choosing a language mounts the page anew, which would lead back to the first step. */
export const wizard = createStore<WizardState>({ step: "language", hasLanguage: false, auraColor: null });

export const updateWizard = (changes: Partial<WizardState>): void =>
  wizard.set((state) => ({ ...state, ...changes }));

/**
 * Loads the own record, which changes of settings need. A language or theme chosen on another device is taken over,
 * unless one has been chosen here meanwhile.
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
  if (currentLanguage() !== language) return; // another one was chosen meanwhile
  if ((await changeProfile("language", language)) === "refused")
    toast.error(translate("Не удалось сохранить"));
}
