import { LinkifiedText, RichText } from "@/components/content/text";
import { translate } from "@/platform/i18n";
import { remapCustomEmojiEntities } from "@/platform/markup";
import { type PostRow, useSurroundings } from "./post";

function Translated({ post, text }: { post: PostRow; text: string }) {
  const emoji = remapCustomEmojiEntities(post.content ?? "", post.entities, text);
  if (emoji.length === 0) return <LinkifiedText text={text} />;
  return <RichText text={text} entities={emoji} seed={post.id} />;
}

/** As it was written, or in the reader's language. */
export function Text({ post }: { post: PostRow }) {
  const { actions, useTranslation } = useSurroundings();
  const translation = useTranslation(post);
  return (
    <div>
      <p className="text-body wrap-anywhere whitespace-pre-wrap">
        {translation?.isShown ? (
          <Translated post={post} text={translation.text} />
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
