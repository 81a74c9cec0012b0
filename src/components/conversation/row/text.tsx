/*
 * Draws the words of a message, either as written or translated, with a toggle between the two.
 * `translationOf` decides whether there is a translation worth offering, and `useUntranslated`
 * whether the reader has turned it off, which is kept in the marks store under a key. The toggle
 * only calls an action with that key; the text changes when the store does.
 */
import { use } from "react";
import { LinkifiedText, RichText, TranslatedText } from "@/components/content/text";
import { classes } from "@/components/kit";
import { currentLanguage, translate } from "@/platform/i18n";
import { findCardLink } from "@/platform/markup";
import { useStore } from "@/platform/store";
import type { Row } from "@/stores/conversation";
import type { RowContent } from "./content";
import { RowContext } from "./context";
import { OWN_TAPS } from "./presses";
import { Time } from "./time";

/** The translation into the interface's language; one that equals the text counts as none. */
export function translationOf(
  text: string | null | undefined,
  translations: Record<string, string> | undefined,
): string | null {
  // With the interface in Russian, "Hi" and { ru: "Привет" } give "Привет"; a missing or empty
  // entry gives null.
  const translation = translations?.[currentLanguage()];
  return translation && translation !== text ? translation : null;
}

/** Whether the reader wants a text as it was written; `markKey` is what `untranslatedShown` holds. */
export function useUntranslated(markKey: string): boolean {
  const { marks } = use(RowContext);
  return useStore(marks, ({ untranslatedShown }) => untranslatedShown.has(markKey));
}

/**
 * `isOriginal` tells what is shown now, and the label names what a press would bring.
 */
export function TranslationToggle({ markKey, isOriginal }: { markKey: string; isOriginal: boolean }) {
  const { actions } = use(RowContext);
  return (
    <button
      type="button"
      {...OWN_TAPS}
      onClick={(event) => {
        // `OWN_TAPS` holds back pointer-down and double click but not the click, which would
        // otherwise reach the message.
        event.stopPropagation();
        actions.toggleTranslation(markKey);
      }}
      className="touch-area text-tiny underline underline-offset-2 opacity-85"
    >
      {translate(isOriginal ? "Показать перевод" : "перевод")}
    </button>
  );
}

/** Deletion effects find the words by the first of these. */
export const TEXT = "text-body whitespace-pre-wrap";

/** As it was written. */
export function WrittenText({ message, text }: { message: Row; text: string }) {
  const { ownId, actions } = use(RowContext);
  // Entities are offsets into `message.content`. Any other text, such as one whose link was cut
  // out for a card, would get them in the wrong places, so it gets links only.
  if (text !== message.content) return <LinkifiedText text={text} />;
  return (
    <RichText
      text={text}
      entities={message.entities}
      seed={message.id}
      mentions={message.mentions}
      myId={ownId}
      onMention={actions.openProfile}
    />
  );
}

export function MessageText({ content, isOwn }: { content: RowContent; isOwn: boolean }) {
  const { message, card, timePlace } = content;
  // Compared with the whole content, not with the card's shortened text, which would differ from
  // an equal translation.
  const translation = translationOf(message.content, message.translations);
  // `_key` stays the same when the server gives the message its id, so the reader's choice isn't
  // lost.
  const isOriginal = useUntranslated(message._key);
  return (
    <div className={classes("flow-root", message.file_url && "mb-1.5")}>
      <span className={TEXT}>
        {translation && !isOriginal ? (
          // without the link, whose card is shown already
          <TranslatedText message={message} text={findCardLink(translation)?.text ?? translation} />
        ) : (
          <WrittenText message={message} text={card?.text ?? message.content ?? ""} />
        )}
      </span>
      {translation && (
        <>
          {" "}
          <TranslationToggle markKey={message._key} isOriginal={isOriginal} />
        </>
      )}
      {timePlace === "text" && <Time row={message} isOwn={isOwn} isInline />}
    </div>
  );
}
