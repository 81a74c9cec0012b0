import { ListPlus, Pause, Play, SkipBack, SkipForward, Volume1, Volume2, VolumeX, X } from "lucide-react";
import { type ReactNode, useLayoutEffect, useRef } from "react";
import { IconButton, Slider } from "@/components/kit";
import { openPlaylistPicker } from "@/components/music/playlists";
import { ShareTrackButton } from "@/components/sharing/chat-picker";
import { useT } from "@/platform/i18n";
import { useNarrowScreen } from "@/platform/viewport";
import { isOnlyHere, toPlaylistPickItem } from "@/stores/music";
import {
  currentTrack,
  formatTime,
  playNext,
  playPrevious,
  setVolume,
  stopPlayer,
  togglePlayback,
  usePlayerSelector,
} from "@/stores/player";
import { PlayerProgress } from "./PlayerProgress";

const HEIGHT = "--player-h";
/** Where it can't be measured. */
const USUAL_PX = 56;

/** Tells the page how much room the player takes at its top, for as long as it stands. */
function usePublishedHeight() {
  const bar = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const element = bar.current;
    if (!element) return;
    const { style } = document.documentElement;
    const publish = () => {
      const height = `${element.offsetHeight || USUAL_PX}px`;
      // each change styles the whole page anew
      if (style.getPropertyValue(HEIGHT) !== height) style.setProperty(HEIGHT, height);
    };
    publish();
    const observer = new ResizeObserver(publish);
    observer.observe(element);
    return () => {
      observer.disconnect();
      style.setProperty(HEIGHT, "0px");
    };
  }, []);
  return bar;
}

export default function FloatingPlayer() {
  const t = useT();
  const isNarrow = useNarrowScreen();
  const bar = usePublishedHeight();
  const track = usePlayerSelector(currentTrack);
  const isPlaying = usePlayerSelector(({ playing }) => playing);
  const isLive = usePlayerSelector(({ live }) => live !== null);
  if (!track) return null;
  const item = toPlaylistPickItem(track);
  return (
    <section
      ref={bar}
      aria-label={t("Плеер")}
      className="pointer-events-none fixed top-[var(--player-top,calc(var(--sat)+56px))] right-(--sar) left-(--sal) z-note px-2 py-1 wide:left-auto wide:w-[380px]"
    >
      <div className="plate-raised pointer-events-auto px-2 pb-1.5">
        <Progress />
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
            {isPlaying ? (
              <Pause size={17} fill="currentColor" strokeWidth={0} />
            ) : (
              <Play size={17} fill="currentColor" className="translate-x-px" />
            )}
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
            <Place />
          </p>
          {item && (
            <PlayerButton label={t("В плейлист")} onClick={() => openPlaylistPicker([item])}>
              <ListPlus size={18} />
            </PlayerButton>
          )}
          {track.kind !== "voice" && !isOnlyHere(track) && (
            <ShareTrackButton track={track} className={BUTTON} />
          )}
          <PlayerButton label={t("Закрыть плеер")} onClick={stopPlayer}>
            <X size={18} />
          </PlayerButton>
        </div>
        {!isNarrow && <Volume />}
      </div>
    </section>
  );
}

/** In pixels: with large text the bar must not push its last button off a phone's screen. */
const SIDE = "size-[32px]";
const MAIN_SIDE = "size-[36px]";
const BUTTON = `touch-area ${SIDE} rounded-pill hover:bg-ink/6`;

function PlayerButton(props: { label: string; onClick: () => void; isMain?: boolean; children: ReactNode }) {
  const { label, onClick, isMain = false, children } = props;
  return (
    <IconButton
      label={label}
      variant={isMain ? "primary" : "plain"}
      onClick={onClick}
      className={isMain ? `mx-0.5 ${MAIN_SIDE}` : SIDE}
    >
      {children}
    </IconButton>
  );
}

function Progress() {
  const time = usePlayerSelector((state) => state.time);
  const duration = usePlayerSelector((state) => state.duration);
  const isLive = usePlayerSelector(({ live }) => live !== null);
  return <PlayerProgress time={time} duration={duration} live={isLive} />;
}

/** Where in the item, and where in the queue. */
function Place() {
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

function Volume() {
  const t = useT();
  const volume = usePlayerSelector((state) => state.volume);
  const Sign = volume === 0 ? VolumeX : volume < 0.5 ? Volume1 : Volume2;
  return (
    <fieldset title={t("Громкость")} className="flex items-center gap-2 pr-2">
      <PlayerButton
        label={t(volume > 0 ? "Выключить звук" : "Включить звук")}
        onClick={() => setVolume(volume > 0 ? 0 : 1)}
      >
        <Sign size={16} />
      </PlayerButton>
      <Slider
        max={1}
        step={0.02}
        value={volume}
        aria-label={t("Громкость")}
        onValueChange={setVolume}
        className="h-4 flex-1 [--grip:16px]"
      />
    </fieldset>
  );
}
