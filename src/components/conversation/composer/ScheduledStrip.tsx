/*
 * Shows a one-line button with the number of scheduled messages and a send time, and opens the
 * list of them as an overlay on the window state.
 */
import { CalendarClock } from "lucide-react";
import type { WindowState } from "@/components/conversation/state";
import { formatSendTime } from "@/platform/dates";
import { useT } from "@/platform/i18n";
import { useScheduled } from "@/stores/scheduled";
import { keepFocus } from "./pressing";

/** How many messages of this chat wait for their time, and when the first is sent. */
export function ScheduledStrip({ state }: { state: WindowState }) {
  const t = useT();
  const messages = useScheduled(state.chatId);
  // Nothing is sorted here: the store has to give the earliest message first, or the wrong time is
  // shown. An empty list leaves next undefined.
  const [next] = messages;
  if (!next) return null;
  // An error on any message of the list, not just the first, brings the mark at the end.
  return (
    <button
      type="button"
      {...keepFocus}
      onClick={() => state.open({ kind: "scheduled" })}
      className="press focus-inside flex min-h-9 w-full items-center gap-2 rounded-[14px] px-3 text-left text-small"
    >
      <CalendarClock size={16} className="shrink-0 text-primary" />
      <span className="truncate">
        {t("Отложенные: {n}", { n: messages.length })} · {formatSendTime(next.send_at)}
      </span>
      {messages.some(({ error }) => error) && (
        <span className="ml-auto shrink-0 text-destructive">{t("не ушло")}</span>
      )}
    </button>
  );
}
