/*
 * Draws one comment: the avatar, the author, the text, a picture or sound, and the actions below.
 * The same component serves comments from the server and one's own that are still on their way; a
 * `delivery` on the comment tells them apart and swaps the time and the usual actions for
 * progress, a retry and a removal. What a tap does is decided outside: by the CommentActions
 * passed in, or by the feeds store for a pending comment.
 */
import { Clock, Trash2 } from "lucide-react";
import { memo } from "react";
import { LinkifiedText } from "@/components/content/text";
import { Avatar } from "@/components/kit";
import { formatClockTime, formatMoment } from "@/platform/dates";
import { translate } from "@/platform/i18n";
import type { PostComment } from "@/server/api/records";
import { type PendingComment, removeComment, retryComment } from "@/stores/feeds";
import { CommentAudio, CommentImage } from "./media";

export interface CommentActions {
  /** Missing when the user may not comment. */
  reply?: (comment: PostComment) => void;
  /**
   * For comments that the server has; a pending one goes through removeComment instead.
   */
  remove: (id: string) => void;
  openProfile?: (userId: string) => void;
}

interface CommentItemProps {
  comment: PostComment;
  /**
   * Shown behind an arrow next to the author; null leaves the arrow out.
   */
  answered: string | null;
  /**
   * Has no effect on a pending comment, which brings its own button for removal.
   */
  mayRemove: boolean;
  actions: CommentActions;
}

const ACTION = "touch-area flex items-center gap-1 text-small font-medium text-muted-foreground";

/**
 * The words for a delivery under way: at 41.6 percent the upload reads 42. States other than the
 * two named count as being sent; Delivery handles "failed" before it asks.
 */
const progressText = (delivery: PendingComment["delivery"]): string => {
  if (delivery.state === "processing") return translate("сжатие");
  if (delivery.state === "uploading") return translate("Загружаю… {n}%", { n: Math.round(delivery.percent) });
  return translate("отправка");
};

/** How far an own comment got, and the way to take it back. */
function Delivery({ id, delivery }: Pick<PendingComment, "id" | "delivery">) {
  // A retry is offered after a failure alone, while removal is offered throughout.
  const hasFailed = delivery.state === "failed";
  return (
    <p className="mt-0.5 flex flex-wrap items-center gap-x-4 text-small">
      {hasFailed ? (
        <span className="font-semibold text-destructive">{translate("Не отправлено")}</span>
      ) : (
        <span role="status" className="figures flex items-center gap-1 text-muted-foreground">
          <Clock aria-hidden size={13} />
          {progressText(delivery)}
        </span>
      )}
      {hasFailed && (
        <button type="button" onClick={() => retryComment(id)} className={ACTION}>
          {translate("Повторить")}
        </button>
      )}
      <button type="button" onClick={() => removeComment(id)} className={ACTION}>
        {translate("Удалить")}
      </button>
    </p>
  );
}

/**
 * Memoised, because the list around it is drawn anew often: this pays off as long as the caller
 * keeps `comment` and `actions` the same objects, as PostComments does for the actions with
 * useMemo.
 */
export const CommentItem = memo(function CommentItem({
  comment,
  answered,
  mayRemove,
  actions,
}: CommentItemProps) {
  const { id, author, content, deleted, created_at, file_url, file_kind } = comment;
  // The cast lets `delivery` be read from a comment that may not have it; undefined means that the
  // comment isn't pending.
  const { delivery } = comment as Partial<PendingComment>;
  const { reply, openProfile } = actions;
  // A deleted comment has lost its author; a plain circle takes the avatar's place, so that the
  // column stays aligned.
  const hasPicture = author && !deleted;
  return (
    <>
      {hasPicture ? (
        <Avatar id={author.id} avatarUrl={author.avatar_url} className="size-7" />
      ) : (
        <span aria-hidden className="size-7 shrink-0 rounded-pill bg-surface-4" />
      )}
      {deleted ? (
        <p className="pt-1 text-row text-muted-foreground italic">{translate("Комментарий удалён")}</p>
      ) : (
        <div className="min-w-0 flex-1">
          <p className="flex flex-wrap items-baseline gap-x-1.5 text-small">
            {author?.id && openProfile ? (
              <button
                type="button"
                onClick={() => openProfile(author.id)}
                className="touch-area font-semibold"
              >
                {author.username}
              </button>
            ) : (
              <span className="font-semibold">{author?.username}</span>
            )}
            {answered && <span className="text-muted-foreground">→ {answered}</span>}
            {!delivery && (
              <time
                dateTime={created_at}
                title={formatMoment(created_at)}
                className="figures text-tiny text-muted-foreground"
              >
                {formatClockTime(created_at)}
              </time>
            )}
          </p>
          {content && (
            <p className="text-row wrap-anywhere whitespace-pre-wrap">
              <LinkifiedText text={content} />
            </p>
          )}
          {file_url && file_kind === "image" && <CommentImage comment={comment} />}
          {file_url && file_kind === "audio" && <CommentAudio comment={comment} />}
          {delivery && <Delivery id={id} delivery={delivery} />}
          {!delivery && (reply || mayRemove) && (
            <p className="mt-0.5 flex flex-wrap gap-x-4">
              {reply && (
                <button type="button" onClick={() => reply(comment)} className={ACTION}>
                  {translate("Ответить")}
                </button>
              )}
              {mayRemove && (
                <button type="button" onClick={() => actions.remove(id)} className={ACTION}>
                  <Trash2 aria-hidden size={13} />
                  {translate("Удалить")}
                </button>
              )}
            </p>
          )}
        </div>
      )}
    </>
  );
});
