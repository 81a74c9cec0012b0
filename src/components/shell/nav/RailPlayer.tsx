/*
 * Decides what stands at the rail's foot. A call in the slot comes first and leaves nothing here;
 * without a track there is a quiet button that leads to the music; otherwise RailTrack is shown,
 * whose code is loaded on demand.
 */
import { Music } from "lucide-react";
import { useNavigate } from "react-router";
import { classes, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { lazyPart } from "@/platform/lazy";
import { currentTrack, usePlayerSelector } from "@/stores/player";
import { useRailCallSlot } from "./rail";

/** Its code comes with the first track. */
const RailTrack = lazyPart(() => import("./RailTrack"));

/** What plays, at the rail's foot; a minimised call takes its place. */
export function RailPlayer({ mint }: { mint: boolean }) {
  const track = usePlayerSelector(currentTrack);
  // Stands after the track's hook, so that both hooks run on each render, whichever branch
  // returns.
  if (useRailCallSlot()) return null;
  if (!track) return <SilentPlayer mint={mint} />;
  return <RailTrack mint={mint} track={track} />;
}

/**
 * Its visible text is also its accessible name; the title only adds what a press does.
 */
function SilentPlayer({ mint }: { mint: boolean }) {
  const t = useT();
  const navigate = useNavigate();
  return (
    <button
      type="button"
      title={t("Открыть «Музыку»")}
      onClick={() => navigate("/music")}
      className={classes(
        "press flex min-h-0 w-11 flex-col items-center gap-3 rounded-control py-3 text-muted-foreground hover:bg-ink/6 hover:text-foreground",
      )}
    >
      {mint ? <MaskIcon name="navMusic" size={[15, 18]} /> : <Music size={20} />}
      <span className="[writing-mode:vertical-rl] [text-orientation:sideways] rotate-180 min-h-0 truncate text-small">
        {t("Ничего не воспроизводится")}
      </span>
    </button>
  );
}
