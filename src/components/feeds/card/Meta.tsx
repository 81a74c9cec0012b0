/*
 * Draws the small line with a post's time, its views and its sound. The delivery decides about the
 * time: under way it gives way to a word for sending, after a failure it is left out, and without
 * a delivery the clock time stands there with the full moment as its tooltip.
 */
import { Eye, Music2 } from "lucide-react";
import { formatClockTime, formatMoment } from "@/platform/dates";
import { translate } from "@/platform/i18n";
import type { PostRow } from "./post";

/** When it was published, how many have seen it, and with what sound it came. */
export function Meta({ post }: { post: PostRow }) {
  // The default covers a missing count, so a new post shows 0.
  const { delivery, created_at, is_edited, views_count = 0, sound } = post;
  return (
    <p className="figures flex flex-wrap items-center gap-x-3 gap-y-1 text-tiny text-muted-foreground">
      {delivery?.state !== "failed" && (
        <span>
          {delivery ? (
            translate("отправка")
          ) : (
            <time dateTime={created_at} title={formatMoment(created_at)}>
              {formatClockTime(created_at)}
            </time>
          )}
          {is_edited && !delivery && ` · ${translate("изменено")}`}
        </span>
      )}
      <span title={translate("Просмотры")} className="flex items-center gap-1">
        <Eye aria-hidden size={14} />
        {views_count}
      </span>
      {sound && (
        <span className="flex min-w-0 items-center gap-1">
          <Music2 aria-hidden size={13} className="shrink-0" />
          <span className="truncate">{sound.name}</span>
        </span>
      )}
    </p>
  );
}
