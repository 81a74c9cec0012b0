/*
 * Draws the building blocks of the monitoring screens: a titled card, a card for one figure and a
 * usage bar. shareOf makes a percentage or null, in the form that UsageMeter takes; the meter
 * clamps it, asks meterState for a state and picks both colour and warning word by that state.
 * Null means unknown all the way through and ends as a dash over an empty bar, not as 0%.
 * UsageMeter takes its colours from usePalette, which throws without a PaletteProvider above.
 */
import type { LucideIcon } from "lucide-react";
import type { ReactNode } from "react";
import { Card, classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { usePalette } from "./palette";

interface MetricsCardProps {
  title?: string;
  subtitle?: string;
  className?: string;
  children: ReactNode;
}

/**
 * The subtitle sits inside the title's block, so a subtitle without a title is not drawn.
 */
export const MetricsCard = ({ title, subtitle, className, children }: MetricsCardProps) => (
  <Card className={classes("flex min-w-0 flex-col gap-3 p-4", className)}>
    {title && (
      <div className="grid gap-0.5">
        <h2 className="text-row font-semibold">{title}</h2>
        {subtitle && <p className="text-small text-muted-foreground">{subtitle}</p>}
      </div>
    )}
    {children}
  </Card>
);

interface StatCardProps {
  icon: LucideIcon;
  label: string;
  mark?: ReactNode;
  value: string;
  line?: string;
}

export const StatCard = ({ icon: Icon, label, mark, value, line }: StatCardProps) => (
  <Card className="grid min-w-0 content-start gap-1 p-4">
    <p className="flex items-center gap-1.5 text-small text-muted-foreground">
      <Icon size={16} aria-hidden className="shrink-0" />
      <span className="min-w-0 [overflow-wrap:anywhere]">{label}</span>
      {mark}
    </p>
    <p className="figures text-large leading-tight font-semibold">{value}</p>
    {line && <p className="figures text-tiny text-muted-foreground">{line}</p>}
  </Card>
);

type MeterState = "none" | "calm" | "warning" | "critical";

/** From the exact value: 69.6 % is shown as 70 % and still calm. */
export function meterState(percent: number | null): MeterState {
  // Null has to be sorted out first: in a comparison it would count as 0 and come out as "calm".
  if (percent === null) return "none";
  if (percent >= 90) return "critical";
  return percent >= 70 ? "warning" : "calm";
}

/**
 * A total of 0 or a missing one gives null, which avoids a division by zero. A used amount of 0 is
 * a real value, hence the typeof test: shareOf(0, 8) is 0, and shareOf(6, 8) is 75, which
 * meterState calls "warning".
 */
export const shareOf = (used?: number | null, total?: number | null): number | null =>
  typeof used === "number" && total ? (used / total) * 100 : null;

/**
 * States without an entry show no word beside the figure. The Russian texts are what t() is given
 * to translate.
 */
const WORDS: Partial<Record<MeterState, string>> = { warning: "много", critical: "критично" };

export function UsageMeter(props: { label: string; percent: number | null | undefined; detail: string }) {
  const { label, detail } = props;
  const t = useT();
  const palette = usePalette();
  // Clamped before the state is chosen, so 130 becomes 100, reads "critical" and cannot make the
  // bar wider than its track.
  const percent = typeof props.percent === "number" ? Math.min(100, Math.max(0, props.percent)) : null;
  const state = meterState(percent);
  const color = {
    none: palette.grid,
    calm: palette.first,
    warning: palette.warning,
    critical: palette.critical,
  }[state];
  const word = WORDS[state];
  return (
    <div className="grid gap-1.5">
      <p className="flex items-baseline gap-2 text-row">
        <span className="flex-1">{label}</span>
        {word && (
          <span className="text-small font-semibold" style={{ color }}>
            {t(word)}
          </span>
        )}
        <span className="figures font-semibold">{percent === null ? "—" : `${Math.round(percent)}%`}</span>
      </p>
      <div aria-hidden className="h-2 overflow-hidden rounded-pill bg-ink/10">
        <div className="h-full rounded-pill" style={{ width: `${percent ?? 0}%`, background: color }} />
      </div>
      <p className="figures text-small text-muted-foreground">{detail}</p>
    </div>
  );
}
