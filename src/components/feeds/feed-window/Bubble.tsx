/*
 * Draws one message of a feed as a bubble, or as a centred chip when it has no author, with a day
 * label before the first message of each day. What surrounds the text depends on the neighbours:
 * rows of one author on one day form a run, which shows the name at its start and the picture at
 * its end. `Bubble` compares itself with the previous row, while the caller must work out
 * `isLast`.
 */
import { Check, CheckCheck, Clock } from "lucide-react";
import { Avatar, classes } from "@/components/kit";
import { currentLanguage, useT } from "@/platform/i18n";
import { authorOf, isReadByOthers, type Row, wordFor } from "./rows";
import { rowId } from "./useFeed";

/**
 * The calendar day in the reader's time zone. A missing neighbour gives an empty string, which
 * equals no real day, so the first row gets its label.
 */
const dayOf = (row: Row | undefined): string => (row ? new Date(row.created_at).toDateString() : "");

/** Whether two neighbours come from one person on one day. */
export const isSameRun = (row: Row, other: Row | undefined): boolean =>
  other !== undefined && authorOf(row) === authorOf(other) && dayOf(row) === dayOf(other);

/**
 * Today and yesterday are named by words, earlier days by their date, with the year only when it
 * isn't the current one.
 */
function dayLabel(row: Row): string {
  const date = new Date(row.created_at);
  const today = new Date();
  // `setHours` moves both dates to local midnight and returns the milliseconds. When the clocks
  // change, a day lasts 23 or 25 hours; rounding turns 23/24 into one whole day.
  const days = Math.round((date.setHours(0, 0, 0, 0) - today.setHours(0, 0, 0, 0)) / 86_400_000);
  if (days < -1) {
    const year = date.getFullYear() === today.getFullYear() ? undefined : "numeric";
    return date.toLocaleDateString(currentLanguage(), { day: "numeric", month: "long", year });
  }
  // With `numeric: "auto"`, -1 gives "yesterday" in place of "1 day ago", and the next line makes
  // it "Yesterday". A row dated ahead of the device's clock also comes here, so 1 gives
  // "Tomorrow".
  const word = new Intl.RelativeTimeFormat(currentLanguage(), { numeric: "auto" }).format(days, "day");
  return word.charAt(0).toUpperCase() + word.slice(1);
}

const CHIP = "mx-auto my-4 w-fit max-w-[80%] rounded-pill bg-card px-3 py-1 text-center text-small";

interface BubbleProps {
  row: Row;
  previous: Row | undefined;
  /** The last one of its sender's run. */
  isLast: boolean;
  /**
   * The reader, whose own messages stand on the right.
   */
  userId: string;
  /** Several people write here: their names and pictures tell them apart. */
  hasAuthors: boolean;
}

export function Bubble({ row, previous, isLast, userId, hasAuthors }: BubbleProps) {
  const t = useT();
  const author = authorOf(row);
  const isOwn = author === userId;
  // A new day also starts a run, so the name is repeated after a day label.
  const isFirst = !isSameRun(row, previous);
  const day = dayOf(row) !== dayOf(previous) && <li className={CHIP}>{dayLabel(row)}</li>;
  // Must come before the bubble, which needs an author for its picture.
  if (!author) {
    return (
      <>
        {day}
        <li className={CHIP}>{row.content}</li>
      </>
    );
  }
  // Pending is checked first, so a message still on its way shows the clock. The mark is drawn
  // only on the reader's own messages.
  const Mark = row.pending ? Clock : isReadByOthers(row, userId) ? CheckCheck : Check;
  const time = new Date(row.created_at).toLocaleTimeString(currentLanguage(), {
    hour: "2-digit",
    minute: "2-digit",
  });
  // The picture is hidden but keeps its space on all but the last row of a run, so the bubbles
  // stay aligned. A row without text shows a translated word from `wordFor`.
  return (
    <>
      {day}
      <li
        id={rowId(row)}
        className={classes("flex items-end gap-2", isFirst ? "mt-4" : "mt-2", isOwn && "justify-end")}
      >
        {hasAuthors && !isOwn && (
          <Avatar
            id={author}
            avatarUrl={row.sender?.avatar_url}
            className={classes("size-8", !isLast && "invisible")}
          />
        )}
        <div
          data-bubble
          className={classes(
            "on-fill max-w-[min(82%,34rem)] rounded-bubble px-3.5 py-2 text-body",
            isOwn
              ? "rounded-br-bubble-tail bg-bubble-own text-bubble-own-foreground"
              : "rounded-bl-bubble-tail bg-bubble-in font-medium text-bubble-in-foreground",
          )}
        >
          {hasAuthors && !isOwn && isFirst && (
            <p className="text-small font-semibold">{row.sender?.username}</p>
          )}
          <span className="whitespace-pre-wrap">{row.content || t(wordFor(row))}</span>
          <span className="figures float-right mt-2 -mb-0.5 ml-3 flex items-center gap-1 text-tiny">
            {time}
            {isOwn && <Mark size={14} />}
          </span>
        </div>
      </li>
    </>
  );
}
