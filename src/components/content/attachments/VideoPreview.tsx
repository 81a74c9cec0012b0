import { type SyntheticEvent, useState } from "react";
import { classes, MaskIcon } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { markMediaShown, useWhileNear, wasMediaShown, withMediaUrl } from "@/server/media";
import { FullscreenVideo } from "./FullscreenVideo";
import { MediaPlaceholder } from "./placeholders";

/** The very first frame is often black, or isn't drawn at all. */
const FIRST_FRAME_SECONDS = 0.05;

const showFirstFrame = ({ currentTarget: video }: SyntheticEvent<HTMLVideoElement>) => {
  if (video.currentTime === 0) video.currentTime = FIRST_FRAME_SECONDS;
};

function PlayMark({ size }: { size: number }) {
  return (
    <span
      style={{ width: size, height: size }}
      className="grid place-items-center rounded-pill bg-black/55 text-white"
    >
      <MaskIcon name="soundPlay" size={size * 0.45} />
    </span>
  );
}

interface StillProps {
  src: string;
  className: string;
  onShown?: () => void;
  onError?: () => void;
}

/** A video that only shows its first frame. */
function Still({ src, className, onShown, onError }: StillProps) {
  return (
    <video
      src={src}
      muted
      playsInline
      preload="metadata"
      tabIndex={-1}
      onLoadedMetadata={showFirstFrame}
      onLoadedData={onShown}
      onSeeked={onShown}
      onError={onError}
      className={className}
    />
  );
}

/** Mounted only near the screen: browsers allow some 75 players at once, and any further one stays black. */
function NearStill(props: StillProps) {
  const [attach, isNear] = useWhileNear();
  return (
    <span ref={attach} className="absolute inset-0">
      {isNear && <Still {...props} />}
    </span>
  );
}

interface VideoPreviewProps {
  src: string;
  /** The media reference, by which the player gets an address that still works when it is opened. */
  raw?: string;
  /** Empty while its address is on the way; without one the video shows its first frame. */
  poster?: string;
  /** Fills the box; else the picture is shown whole. */
  cover?: boolean;
  /** Hides the play sign: something else stands in its place. */
  isCovered?: boolean;
  /** The key by which a shown poster is remembered. */
  seenKey?: string | null;
  /** Called when the poster, or the video, fails to load from its address. */
  onPosterError?: () => void;
  onVideoError?: () => void;
}

/** A still picture of a video that opens the player. */
export function VideoPreview(props: VideoPreviewProps) {
  const { src, raw, poster, cover = false, isCovered = false, seenKey, onPosterError, onVideoError } = props;
  const t = useT();
  const [isEager] = useState(() => poster !== undefined && wasMediaShown(seenKey));
  const [isLoaded, setLoaded] = useState(isEager);
  const [playing, setPlaying] = useState("");
  const show = () => setLoaded(true);
  const fit = classes("absolute inset-0 size-full", cover ? "object-cover" : "object-contain");
  return (
    <>
      {poster && (
        <img
          src={poster}
          alt=""
          loading={isEager ? "eager" : "lazy"}
          decoding={isEager ? "sync" : "async"}
          draggable={false}
          onLoad={() => {
            show();
            markMediaShown(seenKey);
          }}
          onError={onPosterError}
          className={classes(fit, !isEager && "transition-opacity duration-normal", !isLoaded && "opacity-0")}
        />
      )}
      {poster === undefined && src && (
        <NearStill src={src} className={fit} onShown={show} onError={onVideoError} />
      )}
      {!isLoaded && <MediaPlaceholder />}
      <button
        type="button"
        aria-label={t("Смотреть")}
        disabled={!src}
        onClick={(event) => {
          event.stopPropagation();
          if (raw && !src.startsWith("blob:")) withMediaUrl(raw, setPlaying);
          else setPlaying(src);
        }}
        className="focus-inside absolute inset-0 grid place-items-center"
      >
        {!isCovered && <PlayMark size={48} />}
      </button>
      {playing && <FullscreenVideo src={playing} poster={poster} onClose={() => setPlaying("")} />}
    </>
  );
}

/** A thumbnail of a chosen or loaded video file. */
export function VideoFirstFrame({ src }: { src: string }) {
  return (
    <span className="pointer-events-none absolute inset-0 grid place-items-center bg-black">
      <Still src={src} className="absolute inset-0 size-full object-cover" />
      <span className="relative">
        <PlayMark size={28} />
      </span>
    </span>
  );
}
