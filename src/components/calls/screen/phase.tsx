import { useEffect, useState } from "react";
import { every } from "@/platform/cleanup";
import { useT } from "@/platform/i18n";
import { type CallState, useCalls } from "@/stores/calls";

export interface Phase {
  isGroup: boolean;
  state: CallState;
}

/** What is shown: a group that rings comes first, also over a call of two. */
export function usePhase(): Phase {
  const group = useCalls(({ group: { state } }) => state);
  const pair = useCalls(({ pair: { state, peer } }) => (peer ? state : "idle"));
  return group === "idle" ? { isGroup: false, state: pair } : { isGroup: true, state: group };
}

const TEXTS: Partial<Record<CallState, string>> = {
  outgoing: "Вызов…",
  incoming: "Входящий звонок",
  connecting: "Соединение…",
};

/** Minutes and seconds; an hour and more stays in minutes. */
function callTime(ms: number): string {
  const seconds = Math.max(0, Math.floor(ms / 1000));
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, "0")).join(":");
}

/** Counts from the call's beginning, not by ticks: those are missing after the computer has slept. */
function CallTime() {
  const since = useCalls((state) => state.since);
  const [now, setNow] = useState(Date.now);
  useEffect(() => every(1000, () => setNow(Date.now())), []);
  // a timer's ticks aren't read out, although the line around it is
  return (
    <span role="timer" className="figures">
      {callTime(now - (since ?? now))}
    </span>
  );
}

/** The call's time, or what is still to happen. */
export function CallStatus({ isFolded = false }: { isFolded?: boolean }) {
  const t = useT();
  const { isGroup, state } = usePhase();
  const others = useCalls(({ group }) => group.peers.length);
  if (state !== "active") return <>{t(TEXTS[state] ?? "")}</>;
  return (
    <>
      {isFolded && `${t("Звонок")} · `}
      <CallTime />
      {isGroup && ` · ${t("участников: {n}", { n: others + 1 })}`}
    </>
  );
}
