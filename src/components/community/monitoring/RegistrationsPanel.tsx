/*
 * Shows how many people registered in a range of days, with a list of names and a bar graph. The
 * range is the one state that starts a request: chips set it directly, and date fields go through
 * a check first. Each answer replaces the report, and an error takes the report's place until a
 * later request succeeds. DateField keeps its own draft, so half-typed dates don't reach the
 * server.
 */
import { useEffect, useMemo, useState } from "react";
import { Chip, Input } from "@/components/kit";
import { cachedDateFormat, uiLocaleTag } from "@/platform/dates";
import { plural, useT } from "@/platform/i18n";
import { api } from "@/server/api";
import type { RegistrationsReport } from "@/server/api/records";
import { Chart, type Curve } from "./Chart";
import { MetricsCard } from "./cards";
import { daysAgo, formatCount, formatDay, formatLongDay, timeZone } from "./formats";
import { errorText } from "./loading";

/**
 * Days as year-month-day texts, both ends included. Written this way, they compare in the order of
 * time with plain <=.
 */
interface Range {
  from: string;
  to: string;
}

/**
 * Worked out on every render, so the chips move on with the day. Today counts as one of the days:
 * "7 дней" starts six days ago and "30 дней" starts 29 days ago.
 */
const quickRanges = (): Array<[label: string, range: Range]> => {
  const to = daysAgo(0);
  return [
    ["Сегодня", { from: to, to }],
    ["Вчера", { from: daysAgo(1), to: daysAgo(1) }],
    ["7 дней", { from: daysAgo(6), to }],
    ["30 дней", { from: daysAgo(29), to }],
    ["Всё время", { from: "2025-01-01", to }],
  ];
};

/** A date field reports every digit of a year that is being typed: the year 202 is on the way to 2025. */
const isTypedOut = (date: string): boolean => date >= "2000";

/** With a time: the date alone would be read as midnight in UTC. */
const localMidnight = (date: string): number => new Date(`${date}T00:00`).getTime();

const formatMonth = (t: number): string =>
  cachedDateFormat(uiLocaleTag(), { month: "short", year: "2-digit" }, "metrics-month", t);
const formatLongMonth = (t: number): string =>
  cachedDateFormat(uiLocaleTag(), { month: "long", year: "numeric" }, "metrics-long-month", t);

/** Who came new, over any range of days. */
export function RegistrationsPanel() {
  const t = useT();
  // The same range as the "7 дней" chip, which is therefore marked as chosen at the start.
  const [range, setRange] = useState<Range>(() => ({ from: daysAgo(6), to: daysAgo(0) }));
  // Not cleared when the range changes: the former result stays until the next answer comes.
  const [report, setReport] = useState<RegistrationsReport | null>(null);
  const [error, setError] = useState("");
  const { from, to } = range;

  // Asks anew whenever either end changes. Answers may arrive out of order, so the cleanup marks
  // the former request as unwanted and neither its result nor its failure can overwrite the newer
  // range.
  useEffect(() => {
    let isWanted = true;
    api.getAdminRegistrations(from, to, timeZone()).then(
      (next) => {
        if (!isWanted) return;
        setReport(next);
        setError("");
      },
      (failure) => isWanted && setError(errorText(failure)),
    );
    return () => {
      isWanted = false;
    };
  }, [from, to]);

  // Takes over a typed date only if both ends are complete and in order; otherwise the range stays
  // and nothing is requested. A year typed as far as 202 gives "0202-05-01", which sorts before
  // "2000" and is refused. The order is checked here because min and max on a date field don't
  // stop typing.
  const change = (fields: Partial<Range>) => {
    const next = { ...range, ...fields };
    if (isTypedOut(next.from) && isTypedOut(next.to) && next.from <= next.to) setRange(next);
  };
  const field = "w-auto min-w-0 flex-1 px-3";
  return (
    <MetricsCard title={t("Регистрации за период")} subtitle={t("Новые люди без ботов, ваше время")}>
      <div className="flex flex-wrap gap-2">
        {quickRanges().map(([label, quick]) => (
          <Chip key={label} chosen={quick.from === from && quick.to === to} onClick={() => setRange(quick)}>
            {t(label)}
          </Chip>
        ))}
      </div>
      <div className="flex max-w-96 items-center gap-2">
        <DateField
          label={t("С даты")}
          value={from}
          max={to}
          onDate={(date) => change({ from: date })}
          className={field}
        />
        –
        <DateField
          label={t("По")}
          value={to}
          min={from}
          onDate={(date) => change({ to: date })}
          className={field}
        />
      </div>
      {error ? (
        <p role="alert" className="text-row text-destructive">
          {t("Не удалось загрузить: {err}", { err: error })}
        </p>
      ) : (
        report && <Found report={report} />
      )}
    </MetricsCard>
  );
}

interface DateFieldProps {
  label: string;
  value: string;
  min?: string;
  max?: string;
  className: string;
  onDate: (date: string) => void;
}

/** Holds what is typed until it is a date that can be asked for. */
function DateField({ label, value, onDate, ...props }: DateFieldProps) {
  // What the field shows, which may be a date the panel has refused. Leaving the field puts the
  // accepted value back.
  const [typed, setTyped] = useState(value);
  // The last value received from outside. When it differs, as after a click on a chip, both states
  // are set during rendering, and React renders again before the old date can be seen.
  const [given, setGiven] = useState(value);
  if (given !== value) {
    setGiven(value);
    setTyped(value);
  }
  return (
    <Input
      {...props}
      type="date"
      aria-label={label}
      title={label}
      value={typed}
      onChange={({ target }) => {
        // A date field reports an empty text when it is cleared or incomplete; skipping it keeps
        // the last full date as the draft.
        if (!target.value) return;
        setTyped(target.value);
        onDate(target.value);
      }}
      onBlur={() => setTyped(value)}
    />
  );
}

/**
 * The large number is the report's own count, not the length of the list. Missing users or days
 * count as empty, and the graph needs at least two entries, as one bar would compare nothing.
 */
function Found({ report: { count, users = [], days = [], unit } }: { report: RegistrationsReport }) {
  const t = useT();
  const isByMonth = unit === "month";
  // Kept between renders, like the curves below, so that Chart doesn't set the same data again.
  const xs = useMemo(() => days.map(({ date }) => localMidnight(date)), [days]);
  const curves = useMemo(
    (): Curve[] => [
      { name: t("регистраций"), color: "first", kind: "bars", values: days.map((day) => day.count) },
    ],
    [days, t],
  );
  // Month names get 64 px a label instead of 50. This width is also part of what makes Chart build
  // a new graph, so a switch between days and months redraws the ticks with the right format.
  return (
    <>
      <p className="flex items-baseline gap-2">
        <span className="figures text-large font-semibold">{formatCount(count)}</span>
        <span className="text-row text-muted-foreground">
          {plural(count, "регистрация", "регистрации", "регистраций")}
        </span>
      </p>
      <div className="flex flex-col gap-3 min-[60rem]:flex-row min-[60rem]:gap-8">
        {users.length > 0 && (
          <ul className="grid max-h-40 grid-cols-[minmax(0,1fr)] content-start gap-1 overflow-y-auto text-row min-[60rem]:max-h-[190px] min-[60rem]:w-72 min-[60rem]:shrink-0">
            {users.map(({ username, created_at }) => (
              <li key={`${username} ${created_at}`} className="flex gap-3">
                <span className="min-w-0 flex-1 truncate">{username}</span>
                <span className="figures pr-2 text-muted-foreground">{formatDay(created_at)}</span>
              </li>
            ))}
          </ul>
        )}
        {days.length > 1 && (
          <div className="min-w-0 flex-1">
            <Chart
              label={t("Регистрации за период")}
              xs={xs}
              curves={curves}
              formatTick={isByMonth ? formatMonth : formatDay}
              formatPlace={isByMonth ? formatLongMonth : formatLongDay}
              tickEvery={0}
              tickPx={isByMonth ? 64 : 50}
            />
          </div>
        )}
      </div>
    </>
  );
}
