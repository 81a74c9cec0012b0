/*
 * Lets the user pick the interface language and two translation defaults for chats. A language is
 * applied here first and then sent to the profile if a record is loaded, while the two switches
 * write only through the profile and stay disabled until it exists. Refusals on either path end in
 * the same toast.
 */
import { Check } from "lucide-react";
import {
  SettingsCard,
  SettingsLabel,
  SettingsNote,
  SettingsPage,
  SettingsRow,
  SettingsSwitch,
} from "@/components/kit";
import {
  currentLanguage,
  LANGUAGE_NAMES,
  type Language,
  SUPPORTED_LANGUAGES,
  setLanguage,
  translate,
  useT,
} from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { type ChangeOutcome, changeProfile, ownProfile, useOwnProfile } from "@/stores/profile";

/** Outside the component: choosing a language mounts the page anew before the answer comes. */
const tellRefusal = (outcome: ChangeOutcome): void => {
  // Only "refused" leads to a message; any other outcome passes silently here.
  if (outcome === "refused") toast.error(translate("Не удалось сохранить"));
};

/**
 * The interface changes before the server is asked, so the choice shows without waiting for an
 * answer.
 */
function choose(language: Language): void {
  setLanguage(language);
  // without a record the language holds on this device alone
  if (ownProfile.get()) void changeProfile("language", language).then(tellRefusal);
}

/**
 * Pairs a profile field with its label. The const assertion keeps the field names literal, so they
 * can index the record and be checked as arguments of changeProfile. Labels are translated at
 * render, not here, and so follow a change of language.
 */
const DEFAULTS = [
  ["translate_out_default", "Переводить мои сообщения на язык собеседника"],
  ["translate_in_default", "Переводить сообщения собеседника на мой язык"],
] as const;

/** The interface's language, and what chats translate unless told otherwise. */
export default function ProfileLanguage() {
  const t = useT();
  // The switches take only a stored true as on: a field missing from the record reads as off.
  const profile = useOwnProfile();
  return (
    <SettingsPage title={t("Язык")}>
      <SettingsCard>
        {SUPPORTED_LANGUAGES.map((language) => (
          <SettingsRow
            key={language}
            label={<span lang={language}>{LANGUAGE_NAMES[language]}</span>}
            trailing={
              language === currentLanguage() ? (
                <Check role="img" aria-label={t("Выбрано")} size={20} className="text-primary" />
              ) : null
            }
            onClick={() => choose(language)}
          />
        ))}
      </SettingsCard>
      <SettingsNote>{t("Язык интерфейса. Поменять можно в профиле.")}</SettingsNote>
      <SettingsLabel>{t("Автоперевод в чатах")}</SettingsLabel>
      <SettingsCard>
        {DEFAULTS.map(([field, label]) => (
          <SettingsSwitch
            key={field}
            label={t(label)}
            checked={profile?.[field] === true}
            disabled={!profile}
            onCheckedChange={(isOn) => void changeProfile(field, isOn).then(tellRefusal)}
          />
        ))}
      </SettingsCard>
      <SettingsNote>
        {t(
          "Это умолчание для личных чатов и групп; в меню чата можно включить или выключить перевод отдельно для него. Переводится только на другой язык: в группе — на языки тех участников, у кого он отличается.",
        )}
      </SettingsNote>
    </SettingsPage>
  );
}
