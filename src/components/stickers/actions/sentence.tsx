import { Fragment, type ReactNode } from "react";
import type { Message } from "@/server/api/records";
import { actionSentence } from "@/stores/actions";

/** A phrase with its two names in bold. Split once, and never built as markup: names are strangers' texts. */
export function fillPhrase(phrase: string, { who, whom }: { who: string; whom: string }): ReactNode {
  return phrase.split(/(\{whom?\})/).map((piece, at) => {
    const name = piece === "{who}" ? who : piece === "{whom}" ? whom : null;
    return <Fragment key={at}>{name === null ? piece : <b>{name}</b>}</Fragment>;
  });
}

/** What a message with an action says to this reader, with both names in bold. */
export function renderActionSentence(
  message: Pick<Message, "action" | "sender" | "action_target">,
  ownId: string,
): ReactNode {
  const sentence = actionSentence(message, ownId);
  return sentence && fillPhrase(sentence.phrase, sentence);
}
