/*
 * Plays one video over the whole screen, with buttons to close it and to show its message in the
 * chat. Whether the row has a video_url decides the player: NoteVideo with controls drawn here, or
 * a plain video element with the browser's controls. Neither is drawn before the signed address is
 * there. In NoteVideo the element's events feed the state that the controls show, so the controls
 * follow the video even when something else stops it.
 */
import { MessageSquareText, Pause, Play } from "lucide-react";
import { useRef, useState } from "react";
import { classes, FullScreenLayer, IconButton, MaskIcon, Slider } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import { useSignedMedia } from "@/server/media";
import { formatTime } from "@/stores/player";

interface ChatMediaVideoViewerProps {
  row: Message;
  onClose: () => void;
  onJump: () => void;
}

const PICTURE = "min-h-0 w-full flex-1 object-contain";
const BUTTON = "pointer-events-auto bg-black/45 text-white hover:bg-black/60";

export function ChatMediaVideoViewer({ row, onClose, onJump }: ChatMediaVideoViewerProps) {
  const t = useT();
  // The address falls back to file_url, but the choice of player below looks at row.video_url
  // itself, not at this result.
  const url = useSignedMedia(row.video_url || row.file_url);
  const poster = useSignedMedia(row.poster_url || row.video_poster);
  return (
    <FullScreenLayer
      label={t("Видео")}
      onCancel={onClose}
      className="on-fill bg-black pt-(--sat) pb-(--sab) text-white"
    >
      {url && row.video_url && <NoteVideo src={url} poster={poster} row={row} />}
      {url && !row.video_url && (
        <video src={url} poster={poster || undefined} autoPlay playsInline controls className={PICTURE} />
      )}
      <div className="pointer-events-none absolute inset-x-3 top-[calc(var(--sat)+10px)] flex justify-between">
        <IconButton label={t("Закрыть")} onClick={onClose} className={BUTTON}>
          <MaskIcon name="close" size={20} />
        </IconButton>
        <IconButton
          label={t("Показать в чате")}
          onClick={() => {
            // The viewer is put away first, then the caller is asked to show the message.
            onClose();
            onJump();
          }}
          className={BUTTON}
        >
          <MessageSquareText size={19} />
        </IconButton>
      </div>
    </FullScreenLayer>
  );
}

/** Has its own controls: in a mirrored video message the browser's would be mirrored, too. */
function NoteVideo({ src, poster, row }: { src: string; poster: string; row: Message }) {
  const t = useT();
  const video = useRef<HTMLVideoElement>(null);
  // Starts as false in spite of autoPlay: only the element's play event sets it, so the button is
  // right even if the browser refuses to start by itself.
  const [isPlaying, setPlaying] = useState(false);
  const [time, setTime] = useState(0);
  // what a browser recorded often says nothing of its length
  const [seconds, setSeconds] = useState(row.video_duration ?? 0);
  const toggle = () => {
    // Asks the element rather than isPlaying, which changes only after an event. A refused or
    // interrupted play() rejects; that can be ignored, since the button waits for the play event
    // anyway.
    const { current } = video;
    if (current?.paused) void current.play().catch(() => {});
    else current?.pause();
  };
  return (
    <>
      <video
        ref={video}
        src={src}
        poster={poster || undefined}
        autoPlay
        playsInline
        onClick={toggle}
        onPlay={() => setPlaying(true)}
        onPause={() => setPlaying(false)}
        onTimeUpdate={({ currentTarget }) => setTime(currentTarget.currentTime)}
        onDurationChange={({ currentTarget: { duration } }) => {
          // An unknown length arrives as NaN or Infinity and leaves the earlier value in place. If
          // that is 0 and playback has reached 3.2, the slider's max is 3.2, because it takes the
          // larger of the two.
          if (Number.isFinite(duration)) setSeconds(duration);
        }}
        className={classes(PICTURE, row.video_mirror && "-scale-x-100")}
      />
      <div className="mx-auto flex w-full max-w-160 shrink-0 items-center gap-3 px-4 py-3">
        <IconButton
          label={t(isPlaying ? "Пауза" : "Играть")}
          onClick={toggle}
          className="bg-white/15 text-white"
        >
          {isPlaying ? <Pause size={20} fill="currentColor" /> : <Play size={20} fill="currentColor" />}
        </IconButton>
        <Slider
          aria-label={t("Перемотка")}
          min={0}
          max={Math.max(seconds, time)}
          step={0.1}
          value={time}
          onValueChange={(wanted) => {
            // Moves the video and the shown time together, so the slider's thumb doesn't wait for
            // the next timeupdate event.
            if (video.current) video.current.currentTime = wanted;
            setTime(wanted);
          }}
          className="min-w-0 flex-1 text-white [--ink:0_0%_100%] [--surface-1:0_0%_0%]"
        />
        <span className="figures text-small">
          {formatTime(time)} / {formatTime(seconds)}
        </span>
      </div>
    </>
  );
}
