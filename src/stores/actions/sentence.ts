import { currentLanguage, translate } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import { actionPhrase } from "./phrases";

interface Sentence {
  /** With "{who}" and "{whom}" in the places of the names. */
  phrase: string;
  who: string;
  whom: string;
  /** All of it in one line, for lists and copies. */
  text: string;
}

/** What a message with an action says to this reader; null for every other message. */
export function actionSentence(
  { action, sender, action_target }: Pick<Message, "action" | "sender" | "action_target">,
  ownId: string,
): Sentence | null {
  if (!action) return null;
  const view = sender?.id === ownId ? "self" : action_target?.id === ownId ? "you" : "third";
  const phrase = actionPhrase(action, currentLanguage(), view);
  const names = { who: sender?.username || translate("Кто-то"), whom: action_target?.username ?? "" };
  const said = phrase.replace(/\{(whom?)\}/g, (_, name: "who" | "whom") => names[name]).trim();
  return { phrase, ...names, text: action.emoji ? `${action.emoji} ${said}` : said };
}
