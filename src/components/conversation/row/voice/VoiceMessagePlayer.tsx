import { Pause } from "lucide-react";
import { type KeyboardEvent, type PointerEvent, useState } from "react";
import { formatNoteTime } from "@/components/content/video-notes";
import { MaskIcon } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { useNearViewport, useSignedMedia } from "@/server/media";
import { currentTrack, seekTo, togglePlayback, usePlayerSelector } from "@/stores/player";
import { keepPress } from "../presses";
import { LevelBars } from "./LevelBars";
import { SpeedButton } from "./SpeedButton";
import { useWaveform } from "./waveform";

const KEY_STEP = 0.05;

const clamp = (share: number): number => Math.min(1, Math.max(0, share));

function shareAt({ currentTarget, clientX }: PointerEvent): number {
  const { left, width } = currentTarget.getBoundingClientRect();
  return width > 0 ? clamp((clientX - left) / width) : 0;
}

export interface VoiceMessagePlayerProps {
  /** The message's id, which its track in the player's queue has too. */
  id: string;
  /** The track's id if it began before the message was sent. */
  unsentId?: string;
  /** The media reference. */
  url: string;
  seconds: number;
  /** Starts this message in the client's one player. */
  play: (fromSeconds?: number) => void;
}

/** A voice message: it shows what the client's player does with it. */
export function VoiceMessagePlayer({ id, unsentId = id, url, seconds, play }: VoiceMessagePlayerProps) {
  // one value each: the time passes several times a second, and only in the message that plays
  const isCurrent = usePlayerSelector((state) => [id, unsentId].includes(currentTrack(state)?.id ?? ""));
  const isPlaying = usePlayerSelector((state) => isCurrent && state.playing);
  const time = usePlayerSelector((state) => (isCurrent ? state.time : 0));
  const known = usePlayerSelector((state) => (isCurrent ? state.duration : 0));
  const duration = Number.isFinite(known) && known > 0 ? known : seconds;
  const [dragged, setDragged] = useState<number | null>(null);
  const [attach, isNear] = useNearViewport();
  const levels = useWaveform(useSignedMedia(isNear ? url : null), seconds);

  const progress = dragged ?? (isCurrent && duration > 0 ? clamp(time / duration) : 0);
  const shownSeconds = isCurrent || dragged !== null ? progress * duration : seconds;

  const seek = (share: number) => {
    if (!isCurrent) play(share * seconds);
    else {
      seekTo(share * duration);
      if (!isPlaying) void togglePlayback();
    }
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowRight: KEY_STEP, ArrowUp: KEY_STEP, ArrowLeft: -KEY_STEP, ArrowDown: -KEY_STEP }[
      event.key
    ];
    if (!step) return;
    event.preventDefault();
    event.stopPropagation();
    seek(clamp(progress + step));
  };

  return (
    // sizes in pixels, and lines that wrap: with large text the last button would stand outside the bubble
    <div ref={attach} className="flex min-w-[min(200px,100%)] flex-1 flex-wrap items-center gap-[10px] py-1">
      <button
        type="button"
        aria-label={translate(isPlaying ? "Пауза" : "Играть")}
        onClick={() => (isCurrent ? void togglePlayback() : play())}
        className="press touch-area grid size-[36px] shrink-0 place-items-center rounded-pill tint-15"
      >
        {isPlaying ? <Pause size={17} fill="currentColor" /> : <MaskIcon name="soundPlay" size={15} />}
      </button>
      <div
        role="slider"
        tabIndex={0}
        aria-label={translate("Перемотка")}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={Math.round(progress * 100)}
        onKeyDown={onKeyDown}
        onClick={keepPress}
        onDoubleClick={keepPress}
        onPointerDown={(event) => {
          // other mouse buttons open the message's menu
          if (event.button !== 0) return;
          event.stopPropagation();
          try {
            event.currentTarget.setPointerCapture(event.pointerId);
          } catch {
            // the pointer is gone already
          }
          setDragged(shareAt(event));
        }}
        onPointerMove={(event) => {
          if (dragged === null) return;
          event.stopPropagation();
          setDragged(shareAt(event));
        }}
        onPointerUp={(event) => {
          if (dragged === null) return;
          event.stopPropagation();
          setDragged(null);
          seek(shareAt(event));
        }}
        onPointerCancel={() => setDragged(null)}
        onContextMenu={(event) => {
          if (dragged === null) return;
          // a long touch while seeking mustn't open the message's menu
          event.preventDefault();
          event.stopPropagation();
        }}
        className="@container flex h-8 min-w-[48px] flex-1 cursor-pointer touch-pan-y items-center"
      >
        <LevelBars levels={levels} progress={progress} />
      </div>
      <span className="figures text-tiny whitespace-nowrap">{formatNoteTime(Math.round(shownSeconds))}</span>
      <SpeedButton />
    </div>
  );
}
