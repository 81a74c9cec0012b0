/*
 * Tells in one line whether the pet can be cared for now, and below it shows who has cared today.
 * Everything is worked out from the pet at render time, so the text about the next care is only as
 * fresh as the last render.
 */
import { Avatar } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Pet } from "@/server/api/records";
import { formatNextCare } from "./countdown";

/**
 * Limits the avatars, not the count: with 9 entries, 6 avatars stand beside the number 9.
 */
const SHOWN_CARERS = 6;

/** Whether one may care for the pet now, and who has today. */
export function CareNote({ pet: { can_care, next_care_at, today } }: { pet: Pet }) {
  const t = useT();
  const when = formatNextCare(next_care_at);
  // When no time can be given, the sentence does without it.
  const text = can_care
    ? t("Одно действие в сутки — и +1 к вайбу")
    : when
      ? t("Сегодня вы уже ухаживали — снова {when}", { when })
      : t("Сегодня вы уже ухаживали");
  // A missing or empty `today` leaves the lower line out. The key joins person and time, so two
  // entries by one person stay distinct.
  return (
    <div className="grid justify-items-center gap-2 text-center text-small text-muted-foreground">
      <p>{text}</p>
      {today?.length > 0 && (
        <div className="flex items-center gap-2">
          <span className="flex -space-x-1.5">
            {today.slice(0, SHOWN_CARERS).map(({ who, at }) => (
              <span key={`${who.id} ${at}`} title={who.username} className="rounded-avatar ring-2 ring-card">
                <Avatar id={who.id} avatarUrl={who.avatar_url} className="size-6" />
              </span>
            ))}
          </span>
          {t("Сегодня ухаживали: {n}", { n: today.length })}
        </div>
      )}
    </div>
  );
}
