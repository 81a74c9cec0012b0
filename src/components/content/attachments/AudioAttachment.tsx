import { Download, ListPlus, Pause } from "lucide-react";
import { type ReactNode, type SyntheticEvent, useLayoutEffect, useRef, useState } from "react";
import { MaskIcon } from "@/components/kit";
import { withoutExtension } from "@/platform/files";
import { useT } from "@/platform/i18n";
import { isMotionReduced } from "@/platform/motion";
import { withMediaUrl } from "@/server/media";
import { currentTrack, formatTime, togglePlayback, usePlayerSelector } from "@/stores/player";

/** A title that is too long by less than this doesn't run: it is cut. */
const OVERFLOW_PX = 4;
const PX_PER_SECOND = 30;
/** A running title rests this long at its beginning and end. */
const REST_MS = 1200;

/** Measures by how much the title is too long for its line. */
function useRunningTitle(title: string, isCurrent: boolean) {
  const line = useRef<HTMLSpanElement>(null);
  const [overflow, setOverflow] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another title has another length
  useLayoutEffect(() => {
    // only what plays: measuring a title lays out all that has just been drawn
    const element = isCurrent ? line.current : null;
    if (element) setOverflow(element.scrollWidth - element.clientWidth);
  }, [title, isCurrent]);
  const isRunning = isCurrent && overflow > OVERFLOW_PX;
  useLayoutEffect(() => {
    const text = line.current?.firstElementChild;
    if (!isRunning || !text || isMotionReduced()) return;
    const duration = (overflow / PX_PER_SECOND) * 1000 + 2 * REST_MS;
    const start = { translate: "0", offset: REST_MS / duration };
    const end = { translate: `${-overflow}px`, offset: 1 - REST_MS / duration };
    const running = text.animate([{ translate: "0" }, start, end, { translate: `${-overflow}px` }], {
      duration,
      iterations: Number.POSITIVE_INFINITY,
      direction: "alternate",
    });
    return () => running.cancel();
  }, [isRunning, overflow]);
  return { line, isRunning };
}

/** Keeps a button's tap from the message around it, which would open a link or a menu. */
export const ownTap = (act?: () => void) => (event: SyntheticEvent) => {
  event.preventDefault();
  event.stopPropagation();
  act?.();
};

/** Sized in pixels: with large text the room belongs to the words. */
function SmallButton({ label, onTap, children }: { label: string; onTap: () => void; children: ReactNode }) {
  return (
    <button
      type="button"
      title={label}
      aria-label={label}
      onClick={ownTap(onTap)}
      className="press touch-area grid size-[32px] shrink-0 place-items-center rounded-pill hover:tint-10"
    >
      {children}
    </button>
  );
}

const LINE = "figures block max-w-full truncate text-tiny";

interface AudioAttachmentProps {
  /** The media reference; `onPlay` starts the player with a track of the same one. */
  raw: string;
  name?: string | null;
  isOwn?: boolean;
  onSave: (url: string, name: string) => void;
  onPlay?: () => void;
  /** Offers to put it into a playlist. */
  onAdd?: () => void;
}

/** A sound file, played by the client's player. */
export function AudioAttachment({ raw, name, onSave, onPlay, onAdd }: AudioAttachmentProps) {
  const t = useT();
  // one value each: the time passes several times a second, and only in the card that plays
  const isCurrent = usePlayerSelector((state) => !state.live && currentTrack(state)?.raw === raw);
  const isPlaying = usePlayerSelector((state) => isCurrent && state.playing);
  const time = usePlayerSelector((state) => (isCurrent ? state.time : 0));
  const duration = usePlayerSelector((state) => (isCurrent ? state.duration : 0));
  const title = withoutExtension(name || t("Аудио"));
  const { line, isRunning } = useRunningTitle(title, isCurrent);
  const share = duration > 0 ? Math.min(1, time / duration) : 0;
  const clock = duration > 0 ? `${formatTime(time)} / ${formatTime(duration)}` : formatTime(time);
  // the same file may play from a playlist or another message: `onPlay` would begin it anew
  const press = ownTap(isCurrent ? () => void togglePlayback() : onPlay);
  return (
    <div
      data-own-taps
      // large letters get a line of their own, and the buttons the next one
      className="flex w-[min(72vw,22rem)] max-w-full min-w-[min(14rem,100%)] flex-wrap items-center gap-x-2 py-1"
    >
      <button
        type="button"
        aria-label={t(isPlaying ? "Пауза" : "Играть")}
        disabled={!onPlay}
        onClick={press}
        className="press touch-area grid size-[36px] shrink-0 place-items-center rounded-pill tint-15 disabled:opacity-50"
      >
        {isPlaying ? <Pause size={17} fill="currentColor" /> : <MaskIcon name="soundPlay" size={15} />}
      </button>
      <div className="min-w-[min(7rem,100%-44px)] flex-1 basis-0">
        <span
          ref={line}
          title={title}
          className={`block overflow-hidden text-row font-semibold whitespace-nowrap ${isRunning ? "text-clip" : "text-ellipsis"}`}
        >
          <span className={isRunning ? "inline-block" : undefined}>{title}</span>
        </span>
        <span className="my-1 block h-1 overflow-hidden rounded-pill tint-20">
          <span
            className="block h-full origin-left bg-current transition-transform"
            style={{ transform: `scaleX(${share})` }}
          />
        </span>
        {isCurrent || !onPlay ? (
          <span className={LINE}>{isCurrent ? clock : t("Нажми, чтобы слушать")}</span>
        ) : (
          // not reached by the Tab key: the play button does the same
          <button type="button" tabIndex={-1} onClick={press} className={LINE}>
            {t("Нажми, чтобы слушать")}
          </button>
        )}
      </div>
      <span className="-mr-2 ml-auto flex">
        {onAdd && (
          <SmallButton label={t("В плейлист")} onTap={onAdd}>
            <ListPlus size={18} />
          </SmallButton>
        )}
        <SmallButton
          label={t("Сохранить файл")}
          onTap={() => withMediaUrl(raw, (url) => onSave(url, name || "audio"))}
        >
          <Download size={18} />
        </SmallButton>
      </span>
    </div>
  );
}

/** Under the sounds of one album. */
export function AddAllToPlaylistButton({ count, onClick }: { count: number; onClick: () => void }) {
  const t = useT();
  return (
    <button
      type="button"
      onClick={ownTap(onClick)}
      className="press touch-area flex items-center gap-2 py-1 text-small font-semibold"
    >
      <ListPlus size={18} />
      {t("Все в плейлист · {n}", { n: count })}
    </button>
  );
}
