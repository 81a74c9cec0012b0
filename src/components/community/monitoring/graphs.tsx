/*
 * Turns the parts of a metrics report into chart cards: curves over the chosen period, messages by
 * hour of the day, and one bar chart for each daily figure. Every graph splits its records into a
 * list of positions and value lists of the same order and length, which Chart receives side by
 * side. Both are memoized, so a render without new data hands Chart the same arrays. A missing
 * value becomes null, not 0, and where too little has been gathered a note is passed along.
 */
import { useMemo } from "react";
import { translate, useT } from "@/platform/i18n";
import type { DayPoint, MetricsReport, TimelinePoint } from "@/server/api/records";
import { Chart, ChartLegend, type Curve } from "./Chart";
import { MetricsCard } from "./cards";
import {
  formatDateTime,
  formatDay,
  formatHourSpan,
  formatLongDay,
  formatStep,
  type MetricPeriod,
  tickFormat,
} from "./formats";

/** Fewer points than this are marked one by one. */
const FEW_POINTS = 12;

interface TimelineProps {
  period: MetricPeriod;
  timeline: readonly TimelinePoint[];
  stepS: number;
  samplingSince: string | null;
}

/** Who was online, the server's load and the messages, from the first to the last step of the period. */
export function TimelineGraphs({ period, timeline, stepS, samplingSince }: TimelineProps) {
  const t = useT();
  const xs = useMemo(() => timeline.map((point) => point.t), [timeline]);
  // Values keep the order of xs, one for each point, so a gap must stay in the list as null;
  // leaving it out would shift the later values to wrong times. With ?? a real 0 is kept.
  const curveOf = (
    key: Exclude<keyof TimelinePoint, "t">,
    name: string,
    color: Curve["color"],
    kind: Curve["kind"] = "line",
  ): Curve => ({ name: translate(name), color, kind, values: timeline.map((point) => point[key] ?? null) });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the curves follow from the timeline and the language
  const [online, load, messages] = useMemo(
    () => [
      [curveOf("online_avg", "в среднем", "first", "area"), curveOf("online_max", "пик", "second")],
      [curveOf("cpu", "процессор", "first"), curveOf("mem", "память", "second")],
      [curveOf("messages", "сообщений", "first", "bars")],
    ],
    [timeline, t],
  );
  // Counts the steps that have an online average, not all steps. The load graph relies on the same
  // count, because its figures are recorded together with the online snapshots, as its note says.
  const seen = timeline.filter(({ online_avg }) => typeof online_avg === "number").length;
  // Ticks of the longer periods get 92 px instead of 56, since tickFormat puts the day before the
  // time there. Dots go by the steps that have data: 200 steps of which 5 have a snapshot still
  // get dots.
  const shared = {
    xs,
    formatTick: tickFormat(period),
    tickPx: period === "24h" ? 56 : 92,
    hasDots: seen < FEW_POINTS,
  };
  const sampling = samplingSince
    ? t("Снимки онлайна и нагрузки идут с {time}", { time: formatDateTime(samplingSince) })
    : t("Снимки онлайна и нагрузки ещё не начались");
  // Passed on only while fewer than two steps have data, as a line needs two points. With exactly
  // one the text promises the line with the next point; with none it says that there are no
  // snapshots yet.
  const onlineNote =
    seen === 1
      ? t("Снимки только начали копиться — линия появится со следующей точкой.")
      : t("Снимков за этот период ещё нет — точки появляются раз в минуту.");
  const loadNote =
    seen === 1
      ? t("Нагрузка пишется вместе со снимками онлайна — линия появится со следующей точкой.")
      : t("Нагрузка пишется вместе со снимками онлайна.");
  return (
    <>
      <MetricsCard
        title={t("Онлайн")}
        subtitle={t("Пользователей с открытым приложением, шаг {step}. {sampling}", {
          step: formatStep(stepS),
          sampling,
        })}
      >
        <ChartLegend curves={online!} />
        <Chart {...shared} label={t("Онлайн")} curves={online!} note={seen < 2 ? onlineNote : undefined} />
      </MetricsCard>
      <MetricsCard title={t("Нагрузка сервера")} subtitle={t("Процессор и память хоста, % (среднее за шаг)")}>
        <ChartLegend curves={load!} />
        <Chart
          {...shared}
          label={t("Нагрузка сервера")}
          curves={load!}
          isPercent
          note={seen < 2 ? loadNote : undefined}
        />
      </MetricsCard>
      <MetricsCard title={t("Сообщения")} subtitle={t("Отправлено за шаг, без удалённых у всех")}>
        <Chart {...shared} label={t("Сообщения")} curves={messages!} />
      </MetricsCard>
    </>
  );
}

export function HoursGraph({ hours }: { hours: MetricsReport["hours"] }) {
  const t = useT();
  // These positions are hours of the day, not moments, which is why Chart gets isTime={false} and
  // ticks written as bare numbers. For the place itself formatHourSpan writes the whole span, so
  // 23 reads "23:00–00:00".
  const xs = useMemo(() => hours.map(({ hour }) => hour), [hours]);
  const curves = useMemo(
    (): Curve[] => [
      { name: t("сообщений"), color: "first", kind: "bars", values: hours.map(({ messages }) => messages) },
    ],
    [hours, t],
  );
  return (
    <MetricsCard
      title={t("Активность по часам")}
      subtitle={t("Сообщения за 30 дней по часу суток, ваше время")}
    >
      <Chart
        label={t("Активность по часам")}
        xs={xs}
        isTime={false}
        curves={curves}
        formatTick={String}
        formatPlace={formatHourSpan}
        tickEvery={3}
      />
    </MetricsCard>
  );
}

/**
 * Each entry becomes one card, in this order. "as const" keeps the field names literal, which lets
 * DailyGraph index a DayPoint with them. Only the online peak has an "empty" text; the other cards
 * get no note even when they have no values.
 */
const DAILY = [
  { field: "registrations", title: "Регистрации", sub: "Новых пользователей в день" },
  { field: "writers", title: "Писали сообщения", sub: "Разных людей в день" },
  {
    field: "peak_online",
    title: "Пик онлайна по дням",
    sub: "Максимум одновременно",
    empty: "Появится, когда накопятся снимки за целый день.",
  },
] as const;

/**
 * The graphs share one list of days and differ in the field they read from it.
 */
export const DailyGraphs = ({ daily }: { daily: readonly DayPoint[] }) =>
  DAILY.map((graph) => <DailyGraph key={graph.field} daily={daily} {...graph} />);

interface DailyGraphProps {
  daily: readonly DayPoint[];
  field: (typeof DAILY)[number]["field"];
  title: string;
  sub: string;
  empty?: string;
}

function DailyGraph({ daily, field, title, sub, empty }: DailyGraphProps) {
  const t = useT();
  // The curve's name is the card's title in lower case, lowered after translation so that it works
  // on the text the reader sees.
  const name = t(title).toLowerCase();
  const xs = useMemo(() => daily.map((day) => day.t), [daily]);
  // The name is a dependency as well, so a change of language rebuilds the curve.
  const curves = useMemo(
    (): Curve[] => [{ name, color: "first", kind: "bars", values: daily.map((day) => day[field] ?? null) }],
    [daily, field, name],
  );
  // Days with 0 count as data; only nulls make the graph empty. An empty list of days passes too,
  // since every() is true for it.
  const isEmpty = curves[0]!.values.every((value) => value === null);
  return (
    <MetricsCard title={t(title)} subtitle={t("{sub}, 30 дней", { sub: t(sub) })}>
      <Chart
        label={t(title)}
        xs={xs}
        curves={curves}
        formatTick={formatDay}
        formatPlace={formatLongDay}
        tickEvery={0}
        note={isEmpty && empty ? t(empty) : undefined}
      />
    </MetricsCard>
  );
}
