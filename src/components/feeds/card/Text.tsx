/*
 * Draws the text of a post and, if there is a translation, a button that switches between the two.
 * Which one is shown is decided outside: the button only reports the post's key.
 */
import { RichText, TranslatedText } from "@/components/content/text";
import { translate } from "@/platform/i18n";
import { type PostRow, useSurroundings } from "./post";

/** As it was written, or in the reader's language. */
export function Text({ post }: { post: PostRow }) {
  const { actions, useTranslation } = useSurroundings();
  // This hook comes from the context but is bound by the usual rules: call it on every render,
  // before any return. With null the original stands without a button.
  const translation = useTranslation(post);
  return (
    <div>
      <p className="text-body wrap-anywhere whitespace-pre-wrap">
        {translation?.isShown ? (
          <TranslatedText message={post} text={translation.text} />
        ) : (
          <RichText text={post.content ?? ""} entities={post.entities} seed={post.id} />
        )}
      </p>
      {translation && (
        <button
          type="button"
          onClick={() => actions.toggleTranslation(post._key)}
          className="touch-area text-tiny text-muted-foreground underline underline-offset-2"
        >
          {translate(translation.isShown ? "перевод" : "Показать перевод")}
        </button>
      )}
    </div>
  );
}
