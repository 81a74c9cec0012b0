import type { Language } from "@/platform/i18n";
import type { Action } from "@/server/api/records";

/** The reader sent it, is meant by it, or is neither. */
export type ActionView = "self" | "you" | "third";

/** What verbs of the third person end in, and in the polite "you"; the first match counts. */
// not translated: Russian grammar in every language
const RUSSIAN_YOU_ENDINGS: ReadonlyArray<[ending: string, you: string]> = [
  ["ется", "етесь"],
  ["ётся", "ётесь"],
  ["ится", "итесь"],
  ["ался", "ались"],
  ["ялся", "ялись"],
  ["ился", "ились"],
  ["ёт", "ёте"],
  ["ет", "ете"],
  ["ит", "ите"],
  ["ут", "ете"],
  ["ют", "ете"],
  ["ат", "ите"],
  ["ят", "ите"],
  ["ла", "ли"],
  ["ло", "ли"],
  ["л", "ли"],
];

// not translated: as above
const PRONOUNS: ReadonlyArray<[pronoun: string, prepositions: string]> = [
  ["вас", "в во на за про через сквозь из-за у для от без около возле из до о об обо при"],
  ["вам", "к ко по"],
  ["вами", "с со над под перед между"],
];

const PREPOSITION_PRONOUNS = new Map(
  PRONOUNS.flatMap(([pronoun, words]) => words.split(" ").map((word) => [word, pronoun] as const)),
);

/** Only the first word is the verb. */
function politeVerbForm(phrase: string): string {
  const [verb = "", ...rest] = phrase.trim().split(/(?= )/);
  const found = RUSSIAN_YOU_ENDINGS.find(([ending]) => verb.toLowerCase().endsWith(ending));
  return (found ? verb.slice(0, -found[0].length) + found[1] : verb) + rest.join("");
}

/** The preposition that a verb phrase ends with: what follows it takes another form. */
export function trailingPreposition(phrase: string): string {
  const last = phrase.trim().split(" ").at(-1)!.toLowerCase().replace(/,$/, "");
  return PREPOSITION_PRONOUNS.has(last) ? last : "";
}

/** What the sender reads. */
export const russianSelfPhrase = (verb: string, isSolo = false): string =>
  `Вы ${politeVerbForm(verb)}${isSolo ? "" : " {whom}"}`; // not translated

/** What the person reads who is meant. */
export function russianAddresseePhrase(verb: string, isAccusative = false): string {
  const phrase = verb.trim();
  const preposition = trailingPreposition(phrase);
  if (preposition) return `{who} ${phrase} ${PREPOSITION_PRONOUNS.get(preposition)}`;
  return `${isAccusative ? "Вас" : "Вам"} ${phrase} {who}`; // not translated
}

const clean = (text: string | null | undefined): string => text?.trim() ?? "";

function russianPhrase(action: Action, view: ActionView): string {
  if (view === "self") {
    return clean(action.phrase_ru_self) || russianSelfPhrase(action.verb, action.solo);
  }
  return view === "you" ? clean(action.phrase_ru_you) || russianAddresseePhrase(action.verb) : "";
}

function foreignPhrase(action: Action, language: "en" | "ko", view: ActionView): string {
  const forOthers = clean(action[`phrase_${language}`]);
  return view === "third" ? forOthers : clean(action[`phrase_${language}_${view}`]) || forOthers;
}

/** An action as one sentence for one of its readers; "{who}" and "{whom}" stand for the names. */
export function actionPhrase(action: Action, language: Language, view: ActionView): string {
  // about the sender alone: nobody is meant
  const seenAs = action.solo && view === "you" ? "third" : view;
  const phrase = language === "ru" ? russianPhrase(action, seenAs) : foreignPhrase(action, language, seenAs);
  return phrase || `{who} ${clean(action.verb)}${action.solo ? "" : " {whom}"}`;
}
