import { Check, CheckCheck, Clock } from "lucide-react";
import { classes } from "@/components/kit";
import { formatClockTime, formatDateCached, isSameDay, uiLocaleTag } from "@/platform/dates";
import { translate } from "@/platform/i18n";
import { isReadByOthers, type Row } from "@/stores/conversation";

const DAY_MS = 86_400_000;

/** The day of a message; today and yesterday have names. */
export function dayLabel(at: string, now = Date.now()): string {
  if (isSameDay(at, now)) return translate("Сегодня");
  // noon of the day before: a change of the clocks moves a day by an hour
  if (isSameDay(at, new Date(now).setHours(12) - DAY_MS)) return translate("Вчера");
  const isThisYear = new Date(at).getFullYear() === new Date(now).getFullYear();
  return formatDateCached(at, uiLocaleTag(), {
    day: "numeric",
    month: "long",
    ...(!isThisYear && { year: "numeric" }),
  });
}

/** The user has edited the text, and the server hasn't confirmed it yet. */
const isBeingChanged = ({ opened, cipher }: Row): boolean => opened !== undefined && !cipher;

function Tick({ row }: { row: Row }) {
  if (row.delivery?.state === "failed") return null;
  const [Mark, state] =
    row.delivery || isBeingChanged(row)
      ? [Clock, "Отправляется"]
      : isReadByOthers(row)
        ? [CheckCheck, "Прочитано"]
        : [Check, "Доставлено"];
  return <Mark size={14} role="img" aria-label={translate(state)} className="shrink-0" />;
}

interface TimeProps {
  row: Row;
  isOwn: boolean;
  /** At the end of a text, which flows around it. */
  isInline?: boolean;
}

/** When it was written, whether it was changed since, and how far an own message got. */
export function Time({ row, isOwn, isInline = false }: TimeProps) {
  return (
    <span
      className={classes(
        "figures flex items-center gap-1 text-tiny select-none",
        isInline ? "float-right mt-2 -mb-0.5 ml-3" : "msg-aside mt-0.5 px-1 text-muted-foreground",
      )}
    >
      {row.is_edited && <span>{translate("изм.")}</span>}
      {row.is_edited && !isInline && <span>·</span>}
      <time dateTime={row.created_at}>{formatClockTime(row.created_at)}</time>
      {isOwn && <Tick row={row} />}
    </span>
  );
}
