/*
 * Shows the current track with its clock, seek bar and controls, and renders nothing when there is
 * no track. All state comes from the player store through selectors, and the buttons call store
 * actions directly, so the parts pass little between them. A live station leaves only play and
 * pause, while ordinary playback also gets shuffle, skipping and repeat. The one thing the page
 * supplies is the way to open the station that is playing.
 */
import { ListPlus, Repeat, Repeat1, Shuffle, SkipBack, SkipForward, X } from "lucide-react";
import { classes } from "@/components/kit";
import { PlayerButton, PlayerClock, PlayerVolume, PlaySign, SeekBar } from "@/components/music/mini-player";
import { openPlaylistPicker } from "@/components/music/playlists";
import { ShareTrackButton } from "@/components/sharing/chat-picker";
import { useT } from "@/platform/i18n";
import { useNarrowScreen } from "@/platform/viewport";
import { isOnlyHere, toPlaylistPickItem } from "@/stores/music";
import {
  currentTrack,
  cycleRepeat,
  type PlayerTrack,
  playNext,
  playPrevious,
  stopPlayer,
  togglePlayback,
  toggleShuffle,
  usePlayerSelector,
} from "@/stores/player";

/** The player of the music page: a card that stays in sight above the navigation while the page scrolls. */
export function PlayerBar({ onLive }: { onLive?: () => void }) {
  const t = useT();
  const track = usePlayerSelector(currentTrack);
  const isLive = usePlayerSelector(({ live }) => live !== null);
  const isNarrow = useNarrowScreen();
  // Has to stay below the hooks above: React needs the same hooks in each render, with or without
  // a track.
  if (!track) return null;
  // The sticky offset equals the bottom padding of the column in MusicPage, so the card keeps its
  // distance when the page is scrolled to the end. Change both together. The volume is positioned
  // absolutely to leave the transport buttons centred.
  return (
    <section
      aria-label={t("Плеер")}
      className="plate-raised sticky bottom-[max(var(--sab)+12px,var(--mint-nav-space,0px)+4px)] z-10 mt-auto px-4 pt-2.5 pb-2"
    >
      <div className="flex items-center gap-1">
        <Title track={track} onOpen={isLive ? onLive : undefined} />
        <TrackActions track={track} />
        <PlayerButton label={t("Закрыть плеер")} onClick={stopPlayer}>
          <X size={18} />
        </PlayerButton>
      </div>
      <SeekBar isAlwaysFilled />
      <div className="relative flex items-center justify-center">
        {isLive ? <PlayButton /> : <Transport />}
        {!isNarrow && (
          <div className="absolute right-0 w-36">
            <PlayerVolume />
          </div>
        )}
      </div>
    </section>
  );
}

/**
 * Becomes a button only when there is something to open, which takes both a live station and a
 * handler from the page; otherwise it is plain text.
 */
function Title({ track, onOpen }: { track: PlayerTrack; onOpen?: () => void }) {
  const content = (
    <>
      <span title={track.title} className="block truncate text-row font-semibold">
        {track.title}
      </span>
      <PlayerClock />
    </>
  );
  const look = "min-w-0 flex-1 text-left";
  return onOpen ? (
    <button type="button" onClick={onOpen} className={classes("press rounded-[10px]", look)}>
      {content}
    </button>
  ) : (
    <p className={look}>{content}</p>
  );
}

/**
 * The two actions are decided separately: adding needs a playlist item made from the track, while
 * sharing is left out for voice messages and for tracks that are only here. A track may thus show
 * both, one or neither.
 */
function TrackActions({ track }: { track: PlayerTrack }) {
  const t = useT();
  const item = toPlaylistPickItem(track);
  return (
    <>
      {item && (
        <PlayerButton label={t("Добавить в плейлист")} onClick={() => openPlaylistPicker([item])}>
          <ListPlus size={18} />
        </PlayerButton>
      )}
      {track.kind !== "voice" && !isOnlyHere(track) && (
        <ShareTrackButton track={track} className="touch-area size-[32px] rounded-pill hover:bg-ink/6" />
      )}
    </>
  );
}

/**
 * Reads the playing state itself, so it can stand alone for a live station or in the middle of the
 * transport row without props.
 */
function PlayButton() {
  const t = useT();
  const isPlaying = usePlayerSelector(({ playing }) => playing);
  return (
    <PlayerButton
      label={t(isPlaying ? "Пауза" : "Играть")}
      onClick={() => void togglePlayback()}
      isMain
      className="mx-2 size-[46px]"
    >
      <PlaySign isPlaying={isPlaying} size={20} />
    </PlayerButton>
  );
}

/**
 * The keys have to match the store's repeat modes. The label names the mode in force, not the one
 * a press leads to.
 */
const REPEAT_LABELS = { off: "Без повтора", all: "Повторять всё", one: "Повторять один" } as const;
const ON = "bg-accent text-accent-foreground hover:bg-accent";

function Transport() {
  const t = useT();
  const isShuffled = usePlayerSelector(({ shuffle }) => shuffle);
  const repeat = usePlayerSelector((state) => state.repeat);
  // "all" and "one" both look pressed, so only the sign and the label tell them apart.
  const RepeatSign = repeat === "one" ? Repeat1 : Repeat;
  return (
    <div className="flex items-center gap-2">
      <PlayerButton
        label={t("Перемешать")}
        onClick={toggleShuffle}
        isPressed={isShuffled}
        className={classes(isShuffled && ON)}
      >
        <Shuffle size={17} />
      </PlayerButton>
      <PlayerButton label={t("Предыдущий")} onClick={() => void playPrevious()}>
        <SkipBack size={18} fill="currentColor" />
      </PlayerButton>
      <PlayButton />
      <PlayerButton label={t("Следующий")} onClick={() => void playNext()}>
        <SkipForward size={18} fill="currentColor" />
      </PlayerButton>
      <PlayerButton
        label={t(REPEAT_LABELS[repeat])}
        onClick={cycleRepeat}
        isPressed={repeat !== "off"}
        className={classes(repeat !== "off" && ON)}
      >
        <RepeatSign size={17} />
      </PlayerButton>
    </div>
  );
}
