import type { Language } from "@/platform/i18n";

interface NamedAction {
  name: string;
  name_en?: string | null;
  name_ko?: string | null;
}

/** A social action's name in the interface's language, as far as somebody translated it. */
export function actionName(action: NamedAction, language: Language): string {
  const translated = { ru: null, en: action.name_en, ko: action.name_ko }[language];
  return translated || action.name;
}
