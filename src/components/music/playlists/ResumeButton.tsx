/*
 * Draws the button with the track's title and the place to go on from, and leaves the playing to
 * `onClick`. A long title is cut while the time keeps its width. Below one second the time is left
 * out: 65.9 gives "1:05", 0.5 gives the title alone.
 */
import { Play } from "lucide-react";
import { Button } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Track } from "@/server/api/records";
import { formatTime } from "@/stores/player";

interface ResumeButtonProps {
  track: Pick<Track, "title">;
  /** Seconds into it. */
  position: number;
  onClick: () => void;
}

/** Offers to go on where one stopped listening to a playlist. */
export function ResumeButton({ track, position, onClick }: ResumeButtonProps) {
  const t = useT();
  return (
    <Button variant="secondary" className="w-full min-w-0" onClick={onClick}>
      <Play aria-hidden size={16} fill="currentColor" className="shrink-0" />
      <span className="flex min-w-0">
        <span className="truncate">{t("Продолжить: {title}", { title: track.title })}</span>
        {position >= 1 && (
          <span className="figures shrink-0 whitespace-pre">{` · ${formatTime(position)}`}</span>
        )}
      </span>
    </Button>
  );
}
