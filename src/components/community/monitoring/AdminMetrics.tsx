/*
 * Builds the admin page of metrics for a chosen period. The period goes into useMetrics, and what
 * comes back decides between the time of the last update, an error card and the report itself.
 * Report spreads one loaded report over its cards and graphs, and Machine turns the live part into
 * three meters. The chart palette is fetched once at the top and handed down through a provider.
 */
import { RefreshCw } from "lucide-react";
import { useState } from "react";
import { HeaderIconButton, Segments, SettingsPage } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { MetricsReport } from "@/server/api/records";
import { MetricsCard, shareOf, UsageMeter } from "./cards";
import { formatBytes, formatTimeOfDay, type MetricPeriod, metricPeriods } from "./formats";
import { DailyGraphs, HoursGraph, TimelineGraphs } from "./graphs";
import { type LoadedReport, useMetrics } from "./loading";
import { PaletteProvider, useChartPalette } from "./palette";
import { OnlineUsersList, VibeRatingList } from "./people";
import { RegistrationsPanel } from "./RegistrationsPanel";
import { Stats } from "./Stats";

/** How the service is doing, for those who run it. */
export default function AdminMetrics() {
  // The period labels are stored untranslated in metricPeriods, so each one passes through this
  // function when the options are built.
  const t = useT();
  const palette = useChartPalette();
  // Drives the request and the switch, but not the graphs: Report takes the period that was stored
  // with the loaded report, so the two belong together even if the choice has already moved on.
  const [period, setPeriod] = useState<MetricPeriod>("24h");
  // The error and the loaded report are independent, so an error card can stand above a report
  // that is still shown. The error is a text, and exactly "403" gets its own sentence.
  const { loaded, error, isLoading, load } = useMetrics(period);
  // The time of the last update wins over the loading text, so a reload with a report on screen
  // shows just in the spinning, disabled button. Report is mounted only with both live and totals
  // present, because the cards below read fields of both without checking again.
  return (
    <PaletteProvider value={palette}>
      <SettingsPage
        title={t("Мониторинг")}
        className="max-w-[75rem] gap-4"
        right={
          <HeaderIconButton label={t("Обновить данные")} disabled={isLoading} onClick={() => void load()}>
            <RefreshCw size={17} className={isLoading ? "animate-spin" : undefined} />
          </HeaderIconButton>
        }
      >
        <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
          <Segments
            label={t("Период")}
            value={period}
            options={metricPeriods.map(([id, label]) => [id, t(label)] as const)}
            onValueChange={setPeriod}
          />
          <span className="figures ml-auto text-small text-muted-foreground">
            {loaded
              ? t("обновлено {time}", { time: formatTimeOfDay(loaded.at) })
              : isLoading && t("загружаю…")}
          </span>
        </div>
        {error && (
          <MetricsCard>
            <p role="alert" className="text-row">
              {error === "403"
                ? t("Раздел только для администраторов.")
                : t("Не удалось загрузить: {err}", { err: error })}
            </p>
          </MetricsCard>
        )}
        {loaded?.report?.live && loaded.report.totals && <Report {...loaded} />}
      </SettingsPage>
    </PaletteProvider>
  );
}

/** When a part of the report is missing, only its own card is. */
function Report({ period, report }: LoadedReport) {
  const t = useT();
  // The caller has checked live; timeline, daily, hours and vibe_top are each tested before their
  // card is drawn, and a missing one simply leaves its place out.
  const { live, timeline, daily, hours, vibe_top } = report;
  // A missing list counts as an empty one: the card stays, with 0 in its title.
  const online = live.users_online ?? [];
  return (
    <>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(min(9rem,100%),1fr))] gap-3 min-[60rem]:grid-cols-4">
        <Stats report={report} />
      </div>
      <RegistrationsPanel />
      {/* wide screens: the long rating has a column of its own, who is online and the server share the other */}
      <div className="grid grid-cols-[minmax(0,1fr)] items-start gap-4 min-[60rem]:grid-cols-2 min-[60rem]:grid-rows-[auto_1fr]">
        <MetricsCard
          title={t("Сейчас в сети · {n}", { n: online.length })}
          subtitle={t("Зелёная точка — приложение открыто на экране, серая — свёрнуто, но соединение живо")}
        >
          <OnlineUsersList users={online} />
        </MetricsCard>
        {vibe_top && (
          <MetricsCard
            title={t("Рейтинг вайбометра")}
            subtitle={t("У кого сколько баллов; уровни — из настроек вайбометра")}
            className="min-[60rem]:row-span-2"
          >
            <VibeRatingList users={vibe_top} />
          </MetricsCard>
        )}
        <Machine live={live} />
      </div>
      <div className="grid grid-cols-[minmax(0,1fr)] gap-4 min-[60rem]:grid-cols-2">
        {timeline && (
          <TimelineGraphs
            period={period}
            timeline={timeline}
            stepS={report.step_s}
            samplingSince={live.sampling_since}
          />
        )}
        {hours && <HoursGraph hours={hours} />}
      </div>
      {daily && (
        <div className="grid grid-cols-[minmax(0,1fr)] gap-4 min-[60rem]:grid-cols-3">
          <DailyGraphs daily={daily} />
        </div>
      )}
      <p className="px-2 text-small text-muted-foreground">
        {t(
          "«В сети» — приложение открыто на экране; «на связи» — сокет открыт, в том числе свёрнутым приложением. Боты не считаются.",
        )}
      </p>
    </>
  );
}

/**
 * Shows processor, memory and disk as meters. Missing values have their own signs: "?" for the
 * cores and a dash for the load. Load values get two decimals, so 0.5, 1.25 and 2 are written as
 * "0.50 / 1.25 / 2.00".
 */
function Machine({ live }: { live: MetricsReport["live"] }) {
  const t = useT();
  const { cores, load, cpu, mem_used, mem_total, disk_used, disk_total } = live;
  // One phrase with two places instead of joined pieces, so a translation may put the total before
  // the used amount.
  const amount = (used: number, total: number) =>
    t("{used} из {total}", { used: formatBytes(used), total: formatBytes(total) });
  // The processor's figure is passed on as a percentage already, while memory and disk are turned
  // into one by shareOf. Without a number for the processor, the line under its meter says that it
  // will appear in a minute.
  return (
    <MetricsCard
      title={t("Сервер")}
      subtitle={t("{cores} ядер · нагрузка {load} (1 / 5 / 15 мин)", {
        cores: cores ?? "?",
        load: load?.map((value) => value.toFixed(2)).join(" / ") ?? "—",
      })}
    >
      <div className="grid gap-5 min-[40rem]:grid-cols-3 min-[60rem]:grid-cols-1">
        <UsageMeter
          label={t("Процессор")}
          percent={cpu}
          detail={t(typeof cpu === "number" ? "среднее за последнюю минуту" : "появится через минуту")}
        />
        <UsageMeter
          label={t("Память")}
          percent={shareOf(mem_used, mem_total)}
          detail={amount(mem_used, mem_total)}
        />
        <UsageMeter
          label={t("Диск")}
          percent={shareOf(disk_used, disk_total)}
          detail={amount(disk_used, disk_total)}
        />
      </div>
    </MetricsCard>
  );
}
