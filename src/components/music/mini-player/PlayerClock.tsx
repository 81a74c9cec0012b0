import { useT } from "@/platform/i18n";
import { formatTime, usePlayerSelector } from "@/stores/player";

/** Where in the item the player is, and where in the queue or on which station. */
export function PlayerClock() {
  const t = useT();
  const clock = usePlayerSelector(({ time }) => formatTime(time));
  const duration = usePlayerSelector((state) => state.duration);
  const live = usePlayerSelector((state) => state.live);
  const i = usePlayerSelector(({ index }) => index + 1);
  const n = usePlayerSelector(({ queue }) => queue.length);
  const rest = live ? ` · 📻 ${live.name}` : n > 1 ? ` · ${t("{i} из {n}", { i, n })}` : "";
  return (
    <span className="figures block truncate text-tiny text-muted-foreground">
      {clock}
      {duration > 0 && ` / ${formatTime(duration)}`}
      {rest}
    </span>
  );
}
