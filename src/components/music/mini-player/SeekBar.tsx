import { usePlayerSelector } from "@/stores/player";
import { PlayerProgress } from "./PlayerProgress";

/** How far the player's item has come; draws itself alone as the time goes on. */
export function SeekBar({ isAlwaysFilled }: { isAlwaysFilled?: boolean }) {
  const time = usePlayerSelector((state) => state.time);
  const duration = usePlayerSelector((state) => state.duration);
  const isLive = usePlayerSelector(({ live }) => live !== null);
  return <PlayerProgress time={time} duration={duration} live={isLive} isAlwaysFilled={isAlwaysFilled} />;
}
