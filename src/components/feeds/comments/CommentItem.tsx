import { Trash2 } from "lucide-react";
import { memo } from "react";
import { LinkifiedText } from "@/components/content/text";
import { Avatar } from "@/components/kit";
import { formatClockTime } from "@/platform/dates";
import { translate } from "@/platform/i18n";
import type { PostComment } from "@/server/api/records";
import { CommentAudio, CommentImage } from "./media";

export interface CommentActions {
  /** Missing for who may not comment. */
  reply?: (comment: PostComment) => void;
  remove: (id: string) => void;
  openProfile?: (userId: string) => void;
}

interface CommentItemProps {
  comment: PostComment;
  answered: string | null;
  mayRemove: boolean;
  actions: CommentActions;
}

const ACTION = "touch-area flex items-center gap-1 text-small font-medium text-muted-foreground";

export const CommentItem = memo(function CommentItem({
  comment,
  answered,
  mayRemove,
  actions,
}: CommentItemProps) {
  const { id, author, content, deleted, created_at, file_url, file_kind } = comment;
  const { reply, openProfile } = actions;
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
            <time dateTime={created_at} className="figures text-tiny text-muted-foreground">
              {formatClockTime(created_at)}
            </time>
          </p>
          {content && (
            <p className="text-row wrap-anywhere whitespace-pre-wrap">
              <LinkifiedText text={content} />
            </p>
          )}
          {file_url && file_kind === "image" && <CommentImage comment={comment} />}
          {file_url && file_kind === "audio" && <CommentAudio comment={comment} />}
          {(reply || mayRemove) && (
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
