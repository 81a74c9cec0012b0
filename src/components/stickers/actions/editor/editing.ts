/*
 * Holds the rules for editing actions as functions that return new values and leave their
 * arguments alone. One group keeps the sentences in step with the verb and merges saved records
 * into a draft; the other orders and searches the list.
 */
import { currentLanguage } from "@/platform/i18n";
import type { Action } from "@/server/api/records";
import { russianAddresseePhrase, russianSelfPhrase } from "@/stores/actions";

export const emptyAction: Action = {
  emoji: "✨",
  name: "",
  verb: "",
  name_en: "",
  name_ko: "",
  phrase_en: "",
  phrase_ko: "",
  phrase_ru_self: "",
  phrase_ru_you: "",
  phrase_en_self: "",
  phrase_en_you: "",
  phrase_ko_self: "",
  phrase_ko_you: "",
  is_active: true,
  premium: false,
  adult: false,
  solo: false,
};

/** Whether the addressee reads "Вас" and not "Вам". */
export const isAccusative = ({ phrase_ru_you }: Action): boolean =>
  phrase_ru_you?.startsWith("Вас ") ?? false; // not translated

/** Brings the Russian sentences in line with a new verb; what somebody wrote by hand stays. */
export function fillActionPhrases(next: Action, accusative: boolean, previous: Action): Action {
  const verb = next.verb.trim();
  const before = previous.verb.trim();
  // A sentence is automatic if the old verb would have produced it in either form. With no old
  // verb, whatever is written counts as handwritten.
  const isOwnWork = (phrase: string | null | undefined, automatic: string[]) =>
    Boolean(phrase?.trim()) && !(before && automatic.includes(phrase!.trim()));
  const { solo } = next;
  const filled = { ...next };
  if (!isOwnWork(next.phrase_ru_self, [russianSelfPhrase(before), russianSelfPhrase(before, true)])) {
    filled.phrase_ru_self = verb && russianSelfPhrase(verb, solo);
  }
  // Cleared even if handwritten, as there is no addressee.
  if (solo) filled.phrase_ru_you = "";
  else if (
    !isOwnWork(next.phrase_ru_you, [russianAddresseePhrase(before), russianAddresseePhrase(before, true)])
  ) {
    filled.phrase_ru_you = verb && russianAddresseePhrase(verb, accusative);
  }
  return filled;
}

/** What a saved record changes in the fields on screen: none that was touched while the server translated. */
export function takeSaved(shown: Action, sent: Action, saved: Action): Action {
  // A field still equal to what was sent takes the saved value: an empty `name_en` becomes "Hug",
  // but a verb retyped meanwhile stays.
  const untouched = Object.entries(saved).filter(
    ([field]) => shown[field as keyof Action] === sent[field as keyof Action],
  );
  return { ...shown, ...Object.fromEntries(untouched), id: saved.id };
}

/**
 * A missing order counts as 100; equal orders go by name in the current language.
 */
export const sortActions = (actions: readonly Action[]): Action[] => {
  const { compare } = new Intl.Collator(currentLanguage());
  return actions.toSorted((a, b) => (a.order ?? 100) - (b.order ?? 100) || compare(a.name, b.name));
};

/**
 * A blank search finds everything; " ОБНИМ " finds "обнимает".
 */
export const findActions = (actions: readonly Action[], search: string): Action[] => {
  const query = search.trim().toLowerCase();
  return actions.filter(({ name, verb, name_en, name_ko }) =>
    [name, verb, name_en, name_ko].some((text) => text?.toLowerCase().includes(query)),
  );
};
