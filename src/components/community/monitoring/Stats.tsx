/*
 * Turns a metrics report into a row of cards. statsOf picks the fields and pairs each large figure
 * with a line of text and the values for its places; Stats then writes the values, translates the
 * texts and draws the cards. Numbers stay raw until write formats them, while sizes and times
 * arrive there as finished texts.
 */
import {
  Activity,
  Database,
  LogIn,
  type LucideIcon,
  MessageCircle,
  MessagesSquare,
  Phone,
  TrendingUp,
  Users,
} from "lucide-react";
import { useT } from "@/platform/i18n";
import type { MetricsReport } from "@/server/api/records";
import { StatCard } from "./cards";
import { formatBytes, formatCount, formatDateTime, formatUptime } from "./formats";
import { usePalette } from "./palette";

/** A number, or a text that is ready to be shown. */
type Figure = number | string | null | undefined;

/**
 * Missing figures go to formatCount too, so one function decides how they look.
 */
const write = (figure: Figure): string => (typeof figure === "string" ? figure : formatCount(figure));

/** One large figure each, and a line with smaller ones. */
type Stat = [icon: LucideIcon, label: string, figure: Figure, line: string, figures: Record<string, Figure>];

function statsOf({ live, totals }: MetricsReport): Stat[] {
  const { users_24h, users_7d, seen_7d, seen_30d, messages, peak_all, peak_all_at, bots } = totals;
  // Channels are named in the line but aren't part of the large figure: 40 direct chats, 12 groups
  // and 3 channels show 52.
  const { chats_direct: direct, chats_group: groups, channels } = totals;
  const { connected, sockets, db_size, rss, uptime_s } = live;
  // Tests the type and not the value, so a record of 0 still counts as a record.
  const hasPeak = typeof peak_all === "number";
  const growth = { day: users_24h, week: users_7d };
  const visits = { week: seen_7d, month: seen_30d };
  const peak = { n: peak_all, time: formatDateTime(peak_all_at) };
  const server = { rss: formatBytes(rss), uptime: formatUptime(uptime_s) };
  // The order matters: Stats puts the live mark on the first entry. Names in braces must match the
  // keys of the figures beside them, and labels must differ, as they are also the React keys.
  return [
    [
      Activity,
      "В сети сейчас",
      live.online,
      "на связи {connected} · сокетов {sockets}",
      { connected, sockets },
    ],
    [Users, "Пользователей", totals.users, "+{day} за сутки · +{week} за неделю", growth],
    [LogIn, "Заходили за сутки", totals.seen_24h, "за 7 дней {week} · за 30 дней {month}", visits],
    [MessageCircle, "Сообщений за сутки", totals.messages_24h, "всего {n}", { n: messages }],
    [TrendingUp, "Пик за сутки", totals.peak_24h, hasPeak ? "рекорд {n} · {time}" : "снимков пока нет", peak],
    [
      MessagesSquare,
      "Чаты",
      direct + groups,
      "личных {direct} · групп {groups} · каналов {channels}",
      { direct, groups, channels },
    ],
    [Phone, "Звонков за сутки", totals.calls_24h, "ботов в системе {n}", { n: bots }],
    [Database, "База данных", formatBytes(db_size), "процесс API {rss} · работает {uptime}", server],
  ];
}

function LiveMark() {
  const { good } = usePalette();
  return (
    <span
      className="ml-auto flex shrink-0 items-center gap-1 text-tiny font-semibold"
      style={{ color: good }}
    >
      <span className="size-2 animate-pulse rounded-pill" style={{ background: good }} />
      live
    </span>
  );
}

/** The service in eight figures. */
export function Stats({ report }: { report: MetricsReport }) {
  const t = useT();
  return statsOf(report).map(([icon, label, figure, line, figures], index) => {
    // Formatted before translation, because the text takes the values as they are to be read.
    const written = Object.fromEntries(Object.entries(figures).map(([name, one]) => [name, write(one)]));
    return (
      <StatCard
        key={label}
        icon={icon}
        label={t(label)}
        mark={index === 0 && <LiveMark />}
        value={write(figure)}
        line={t(line, written)}
      />
    );
  });
}
