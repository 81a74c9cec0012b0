/*
 * Shows the track on air with its progress, and gives those who hear this station a play button
 * and an add button. Data comes from two sides: the track and the station's pause arrive as props,
 * while time, length, mute and playing are read from the player store, which holds the listener's
 * own sound. NowPlaying compares the player's live station with its own id and hands the answer
 * down, so that the numbers of some other sound don't appear under this track.
 */
import { Heart } from "lucide-react";
import type { ReactNode } from "react";
import { Button, Card, IconButton } from "@/components/kit";
import { PlaySign } from "@/components/music/mini-player";
import { useAddToMyMusic } from "@/components/music/playlists";
import { useT } from "@/platform/i18n";
import type { Track } from "@/server/api/records";
import { formatTime, type PlayerState, togglePlayback, usePlayerSelector } from "@/stores/player";

interface NowPlayingProps {
  stationId: string;
  isPaused: boolean;
  isJoining: boolean;
  /** The track on air. */
  track: Track | undefined;
  /**
   * Belongs to the track on air at the moment; the parent works it out anew when the track
   * changes.
   */
  isAdded: boolean;
  onAdded: (trackId: string) => void;
  /** The track's own buttons. */
  actions: ReactNode;
}

/** What the station plays at this moment, and whether one hears it. */
export function NowPlaying(props: NowPlayingProps) {
  const { stationId, isPaused, isJoining, track, isAdded, onAdded, actions } = props;
  const t = useT();
  // With nothing live the optional chain gives undefined, which equals no station id, so the
  // result is false.
  const isHere = usePlayerSelector(({ live }) => live?.stationId === stationId);
  return (
    <Card className="grid gap-3 p-4">
      <h2 className="text-small font-medium text-muted-foreground">{t("Сейчас играет")}</h2>
      {track ? (
        <>
          <div className="flex flex-wrap items-center gap-2">
            <span className="min-w-0 flex-[1_1_8rem]">
              <span className="block text-title font-semibold [overflow-wrap:anywhere]">{track.title}</span>
              {track.artist && <span className="text-row text-muted-foreground">{track.artist}</span>}
            </span>
            {actions}
          </div>
          <Progress isHere={isHere} isPaused={isPaused} />
          {isHere && <ListenerControls track={track} isAdded={isAdded} onAdded={onAdded} />}
        </>
      ) : (
        <p role="status" className="py-4 text-center text-row text-muted-foreground">
          {t(isJoining ? "Подключаюсь…" : "В эфире пока тихо")}
        </p>
      )}
    </Card>
  );
}

/**
 * The part played, from 0 to 1 in steps of a thousandth: 61.2 of 200 seconds gives 306 and then
 * 0.306. The rounding lets small ticks of the clock end in the same number. An unknown or zero
 * length gives 0 instead of a division by it, and a time past the end stays at 1.
 */
const shareOf = ({ time, duration }: PlayerState): number =>
  duration > 0 ? Math.min(1, Math.round((1000 * time) / duration) / 1000) : 0;

function Progress({ isHere, isPaused }: { isHere: boolean; isPaused: boolean }) {
  const t = useT();
  const share = usePlayerSelector((state) => (isHere ? shareOf(state) : 0));
  // Empty when the sound isn't this station's; the row keeps its minimum height, so the card
  // doesn't jump once the clock appears.
  const clock = usePlayerSelector(({ time }) => (isHere ? formatTime(time) : ""));
  const length = usePlayerSelector(({ duration }) => (isHere && duration > 0 ? formatTime(duration) : ""));
  const isMuted = usePlayerSelector(({ liveMuted }) => isHere && liveMuted);
  // The order matters: a paused station is named before the listener's own mute, and the track's
  // length shows only when neither holds.
  const state = isPaused ? t("Эфир на паузе") : isMuted ? t("У вас без звука — эфир идёт") : length;
  return (
    <div className="grid gap-1.5">
      <div className="h-1 overflow-clip rounded-pill bg-ink/14">
        <div
          className="h-full origin-left rounded-pill bg-primary"
          style={{ transform: `scaleX(${share})` }}
        />
      </div>
      <p className="figures flex min-h-4.5 justify-between gap-3 text-small text-muted-foreground">
        <span>{clock}</span>
        <span>{state}</span>
      </p>
    </div>
  );
}

function ListenerControls({
  track,
  isAdded,
  onAdded,
}: Pick<NowPlayingProps, "isAdded" | "onAdded"> & { track: Track }) {
  const t = useT();
  const isPlaying = usePlayerSelector(({ playing }) => playing);
  // The parent's callback wants an id, so the track's id is bound here.
  const add = useAddToMyMusic({ trackId: track.id, isAdded, onAdded: () => onAdded(track.id) });
  return (
    <div className="flex flex-wrap items-center justify-center gap-3">
      <IconButton
        label={t(isPlaying ? "Пауза" : "Играть")}
        variant="primary"
        onClick={() => void togglePlayback()}
        className="size-12"
      >
        <PlaySign isPlaying={isPlaying} size={20} />
      </IconButton>
      <Button variant="secondary" onClick={add}>
        <Heart aria-hidden size={17} fill={isAdded ? "currentColor" : "none"} />
        {t(isAdded ? "У вас" : "Себе")}
      </Button>
    </div>
  );
}
