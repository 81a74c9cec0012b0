/*
 * Draws the player for the current track: skipping and playing, an upright seek bar with the title
 * beside it, then a two-column grid of actions. Playback state lives in the player store: the
 * buttons call its functions, and the outcome comes back through usePlayerState. The track and the
 * live flag decide which buttons exist, so the grid's length varies. RailPlayer imports this
 * module dynamically and renders it only while there is a track and no call in the slot.
 */
import { Download, ListPlus, Plus, SkipBack, SkipForward, Volume2, VolumeX, X } from "lucide-react";
import { classes, useBusy } from "@/components/kit";
import { PlaySign } from "@/components/music/mini-player";
import { openPlaylistPicker } from "@/components/music/playlists";
import { ShareTrackButton } from "@/components/sharing/chat-picker";
import { desktopBridge } from "@/platform/host";
import { useT } from "@/platform/i18n";
import { isOnlyHere, toPlaylistPickItem } from "@/stores/music";
import {
  formatTime,
  type PlayerTrack,
  playNext,
  playPrevious,
  setVolume,
  stopPlayer,
  togglePlayback,
  usePlayerState,
} from "@/stores/player";
import { DesktopMiniPlayerToggle } from "./DesktopMiniPlayerToggle";
import { addToMyMusic, downloadTrack } from "./player-actions";
import { RAIL_BUTTON, RailButton } from "./RailButton";
import { SeekBar } from "./SeekBar";

/** The rail's player while something plays. */
export default function RailTrack({ mint, track }: { mint: boolean; track: PlayerTrack }) {
  const t = useT();
  // `live` is null for ordinary music. On a live station it hides skipping and downloading, and
  // tells the seek bar not to offer seeking. The sound button knows two ends only: a volume of 0.4
  // goes to 0, and 0 goes to 1.
  const { playing, time, duration, volume, live } = usePlayerState();
  // Empty when the track can't go into a playlist; then both the add button and the playlist
  // button are left out. Adding also needs a source other than "mine".
  const item = toPlaylistPickItem(track);
  // The column may shrink and scroll, so that a low window doesn't push buttons out of reach. In
  // the grid, a last button without a neighbour spans both columns: a shareable track outside the
  // desktop app has six buttons, and the same one live has five, as the download is gone, so
  // closing gets a row to itself.
  return (
    <section
      aria-label={t("Плеер")}
      className={classes(
        "flex min-h-0 flex-col items-center gap-1 overflow-y-auto [scrollbar-width:none]",
        mint && "plate rounded-[32px] py-2",
      )}
    >
      {!live && (
        <RailButton label={t("Предыдущий")} onClick={() => playPrevious()}>
          <SkipBack size={16} fill="currentColor" />
        </RailButton>
      )}
      <RailButton
        label={playing ? t("Пауза") : t("Играть")}
        onClick={() => togglePlayback()}
        className="size-10 bg-primary text-primary-foreground hover:bg-primary/90"
      >
        <PlaySign isPlaying={playing} size={18} />
      </RailButton>
      {!live && (
        <RailButton label={t("Следующий")} onClick={() => playNext()}>
          <SkipForward size={16} fill="currentColor" />
        </RailButton>
      )}
      <div className="flex min-h-10 shrink basis-32 gap-1">
        <div className="flex min-w-8 flex-col items-center gap-1">
          <SeekBar time={time} duration={duration} isLive={live !== null} className="min-h-0 flex-1" />
          <span className="figures text-[length:min(0.6875rem,14px)]/3.5 text-muted-foreground">
            {formatTime(time)}
          </span>
        </div>
        <span
          title={track.title}
          className="[writing-mode:vertical-rl] [text-orientation:sideways] rotate-180 truncate text-small font-medium"
        >
          {live && "📻 "}
          {track.title}
        </span>
      </div>
      <div className="grid grid-cols-2 justify-items-center [&>:last-child:nth-child(odd)]:col-span-2">
        {item && track.source !== "mine" && <AddButton key={track.id} track={track} />}
        {item && (
          <RailButton label={t("В плейлист")} onClick={() => openPlaylistPicker([item])}>
            <ListPlus size={17} />
          </RailButton>
        )}
        {!live && (
          <RailButton label={t("Скачать")} onClick={() => downloadTrack(track)}>
            <Download size={16} />
          </RailButton>
        )}
        <RailButton
          label={volume > 0 ? t("Выключить звук") : t("Включить звук")}
          onClick={() => setVolume(volume > 0 ? 0 : 1)}
        >
          {volume > 0 ? <Volume2 size={16} /> : <VolumeX size={16} />}
        </RailButton>
        {!isOnlyHere(track) && <ShareTrackButton track={track} className={RAIL_BUTTON} />}
        {desktopBridge()?.setPlayerWidget && <DesktopMiniPlayerToggle />}
        <RailButton label={t("Закрыть плеер")} onClick={stopPlayer}>
          <X size={16} />
        </RailButton>
      </div>
    </section>
  );
}

/**
 * A component of its own, keyed by the track's id where it is used: the next track mounts a new
 * button, which doesn't inherit the busy state of the last one.
 */
function AddButton({ track }: { track: PlayerTrack }) {
  const t = useT();
  const [isBusy, run] = useBusy();
  // Disabled while the request runs, so that a second press doesn't send the track again. The
  // promise can be dropped, because addToMyMusic reports its failures itself.
  return (
    <RailButton
      label={t("Добавить себе")}
      disabled={isBusy}
      onClick={() => void run(() => addToMyMusic(track))}
    >
      <Plus size={18} />
    </RailButton>
  );
}
