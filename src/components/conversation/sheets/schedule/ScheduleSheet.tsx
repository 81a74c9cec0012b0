/*
 * Lets the user pick a moment, either from ready-made times or from a date and a time field, and
 * hands it to onPick as a Date. It neither saves anything nor closes itself after a pick; the
 * caller does both and reports its progress through busy.
 */
import { CalendarClock } from "lucide-react";
import { useState } from "react";
import { Button, Input, Label, Sheet } from "@/components/kit";
import { formatSendTime } from "@/platform/dates";
import { useT } from "@/platform/i18n";
import { canSendAt, dateInputValue, inAnHour, presetsAt, readFields, timeInputValue } from "./times";

interface ScheduleSheetProps {
  title: string;
  /** An hour from now without it. */
  initial?: Date;
  busy: boolean;
  /**
   * Gets a preset as it is, or the fields' time once canSendAt has accepted it.
   */
  onPick: (at: Date) => void;
  onClose: () => void;
}

/** Asks when something is to go out. */
export function ScheduleSheet({ title, initial, busy, onPick, onClose }: ScheduleSheetProps) {
  const t = useT();
  // Worked out once per opening, so the presets don't shift between renders: "Через час" offered
  // at 19:20 stays 20:20 while the sheet is open.
  const [opened] = useState(() => ({ presets: presetsAt(new Date()), start: initial ?? inAnHour() }));
  // The fields hold the strings that native inputs work with, so a half-filled or cleared field
  // can be kept as it is.
  const [date, setDate] = useState(() => dateInputValue(opened.start));
  const [time, setTime] = useState(() => timeInputValue(opened.start));
  // Null without a date, while an empty time counts as midnight: "2027-03-04" alone reads as 4
  // March, 00:00.
  const chosen = readFields(date, time);
  // Also false for null. A time 20 seconds ahead is refused and one a minute ahead is accepted;
  // 366 days ahead is too far.
  const isValid = canSendAt(chosen);
  return (
    <Sheet title={title} icon={CalendarClock} onClose={onClose}>
      <div className="grid grid-cols-2 gap-2">
        {opened.presets.map(({ label, at }) => (
          <Button
            key={at.getTime()}
            variant="secondary"
            disabled={busy}
            onClick={() => onPick(at)}
            className="px-3 font-medium"
          >
            {label}
          </Button>
        ))}
      </div>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,9rem),1fr))] gap-2">
        <Label className="grid min-w-0 gap-1.5">
          {t("Дата")}
          <Input
            type="date"
            value={date}
            min={dateInputValue(new Date())}
            onChange={({ target }) => setDate(target.value)}
            className="min-w-0"
          />
        </Label>
        <Label className="grid min-w-0 gap-1.5">
          {t("Время")}
          <Input
            type="time"
            value={time}
            onChange={({ target }) => setTime(target.value)}
            className="min-w-0"
          />
        </Label>
      </div>
      <Button busy={busy} disabled={!isValid} onClick={() => chosen && onPick(chosen)}>
        {chosen && isValid
          ? t("Отправить {when}", { when: formatSendTime(chosen) })
          : t("Выберите время в будущем")}
      </Button>
    </Sheet>
  );
}
