import { useCallback, useEffect, useRef, useState } from "react";
import { every } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { api } from "@/server/api";
import type { MetricsReport } from "@/server/api/records";
import { type MetricPeriod, timeZone } from "./formats";

const REFRESH_MS = 30_000;

export interface LoadedReport {
  /** The period that this report was asked for: the labels of its curves depend on it. */
  period: MetricPeriod;
  report: MetricsReport;
  /** When it came, ms. */
  at: number;
}

export const errorText = (error: unknown): string =>
  (error instanceof Error && error.message) || translate("Не удалось загрузить");

/** The figures of a period, renewed while somebody looks at them. */
export function useMetrics(period: MetricPeriod) {
  const [loaded, setLoaded] = useState<LoadedReport | null>(null);
  const [error, setError] = useState("");
  const [isLoading, setLoading] = useState(false);
  const wanted = useRef(period);
  const asked = useRef(0);
  const shown = useRef(0);

  const load = useCallback(async () => {
    asked.current += 1;
    const request = asked.current;
    const of = wanted.current;
    // an older answer never takes the place of a newer one, nor of another period's
    const isWanted = () => of === wanted.current && request > shown.current;
    setLoading(true);
    try {
      const report = await api.getAdminMetrics(of, timeZone());
      if (!isWanted()) return;
      shown.current = request;
      setLoaded({ period: of, report, at: Date.now() });
      setError("");
    } catch (failure) {
      if (isWanted()) setError(errorText(failure));
    } finally {
      if (request === asked.current) setLoading(false);
    }
  }, []);

  useEffect(() => {
    wanted.current = period;
    void load();
    return every(REFRESH_MS, () => {
      if (!document.hidden) void load();
    });
  }, [period, load]);
  return { loaded, error, isLoading, load };
}
