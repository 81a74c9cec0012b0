import { Fragment, type ReactNode } from "react";

/** A phrase with its two names in bold. Split once, and never built as markup: names are strangers' texts. */
export function fillPhrase(phrase: string, { who, whom }: { who: string; whom: string }): ReactNode {
  return phrase.split(/(\{whom?\})/).map((piece, at) => {
    const name = piece === "{who}" ? who : piece === "{whom}" ? whom : null;
    return <Fragment key={at}>{name === null ? piece : <b>{name}</b>}</Fragment>;
  });
}
