import { Fragment, type ReactNode } from "react";
import { currentLanguage, translate } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import { actionPhrase } from "./phrases";

/** A phrase with its two names in bold. Split once, and never built as markup: names are strangers' texts. */
export function fillPhrase(phrase: string, { who, whom }: { who: string; whom: string }): ReactNode {
  return phrase.split(/(\{whom?\})/).map((piece, at) => {
    const name = piece === "{who}" ? who : piece === "{whom}" ? whom : null;
    return <Fragment key={at}>{name === null ? piece : <b>{name}</b>}</Fragment>;
  });
}

/** What a message with an action says to this reader. */
export function actionSentence(
  { action, sender, action_target }: Pick<Message, "action" | "sender" | "action_target">,
  ownId: string,
): ReactNode {
  if (!action) return null;
  const view = sender?.id === ownId ? "self" : action_target?.id === ownId ? "you" : "third";
  return fillPhrase(actionPhrase(action, currentLanguage(), view), {
    who: sender?.username || translate("Кто-то"),
    whom: action_target?.username ?? "",
  });
}
