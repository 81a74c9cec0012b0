/*
 * Draws the floating player: seek bar, main button, title, clock and the buttons that suit the
 * current track. All it shows comes from the player store, and presses go back there, so it keeps
 * no state of its own. The time isn't read here but in SeekBar and PlayerClock, which spares the
 * whole plate a redraw as it moves on. While mounted, it publishes its section as the "player"
 * bar.
 */
import { ListPlus, SkipBack, SkipForward, X } from "lucide-react";
import { useLayoutEffect, useRef } from "react";
import { openPlaylistPicker } from "@/components/music/playlists";
import { ShareTrackButton } from "@/components/sharing/chat-picker";
import { publishBar } from "@/platform/edges";
import { useT } from "@/platform/i18n";
import { useNarrowScreen } from "@/platform/viewport";
import { isOnlyHere, toPlaylistPickItem } from "@/stores/music";
import {
  currentTrack,
  playNext,
  playPrevious,
  stopPlayer,
  togglePlayback,
  usePlayerSelector,
} from "@/stores/player";
import { PlayerButton } from "./PlayerButton";
import { PlayerClock } from "./PlayerClock";
import { PlayerVolume } from "./PlayerVolume";
import { PlaySign } from "./PlaySign";
import { SeekBar } from "./SeekBar";

export default function FloatingPlayer() {
  const t = useT();
  const isNarrow = useNarrowScreen();
  const bar = useRef<HTMLElement>(null);
  // Runs once, right after the first commit, so the section must be drawn in that very render:
  // MiniPlayerBar mounts this component only when there is a track. What publishBar returns
  // becomes the effect's cleanup. With a passive effect the page could be painted once before the
  // bar is published.
  useLayoutEffect(() => publishBar("player", bar.current!), []);
  const track = usePlayerSelector(currentTrack);
  const isPlaying = usePlayerSelector(({ playing }) => playing);
  const isLive = usePlayerSelector(({ live }) => live !== null);
  // The track can go while this is still mounted, as after stopPlayer. The hooks stand above,
  // because their number must be the same in each render.
  if (!track) return null;
  // Empty for a track that can't go into a playlist; the button for it is then left out.
  const item = toPlaylistPickItem(track);
  return (
    <section
      ref={bar}
      aria-label={t("Плеер")}
      className="pointer-events-none fixed top-[var(--player-top,calc(var(--sat)+56px))] right-(--sar) left-(--sal) z-note px-2 py-1 wide:left-auto wide:w-[380px]"
    >
      <div className="plate-raised pointer-events-auto px-2 pb-1.5">
        <SeekBar />
        <div className="flex items-center">
          {!isLive && (
            <PlayerButton label={t("Предыдущий")} onClick={() => void playPrevious()}>
              <SkipBack size={16} fill="currentColor" />
            </PlayerButton>
          )}
          <PlayerButton
            label={t(isPlaying ? "Пауза" : "Играть")}
            onClick={() => void togglePlayback()}
            isMain
          >
            <PlaySign isPlaying={isPlaying} size={17} />
          </PlayerButton>
          {!isLive && (
            <PlayerButton label={t("Следующий")} onClick={() => void playNext()}>
              <SkipForward size={16} fill="currentColor" />
            </PlayerButton>
          )}
          <p className="mx-2 min-w-0 flex-1">
            <span title={track.title} className="block truncate text-small font-semibold">
              {track.title}
            </span>
            <PlayerClock />
          </p>
          {item && (
            <PlayerButton label={t("В плейлист")} onClick={() => openPlaylistPicker([item])}>
              <ListPlus size={18} />
            </PlayerButton>
          )}
          {track.kind !== "voice" && !isOnlyHere(track) && (
            <ShareTrackButton track={track} className="touch-area size-[32px] rounded-pill hover:bg-ink/6" />
          )}
          <PlayerButton label={t("Закрыть плеер")} onClick={stopPlayer}>
            <X size={18} />
          </PlayerButton>
        </div>
        {!isNarrow && <PlayerVolume />}
      </div>
    </section>
  );
}
