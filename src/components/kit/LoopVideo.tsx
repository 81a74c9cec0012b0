/*
 * Stacks up to three layers in one box: the poster, a muted video while the box is near the
 * visible area, and an animated image once playback of this source was refused. PlayingVideo
 * reports a refusal through onRefused; LoopVideo then drops it and draws the image in its place.
 * If the image fails too, the poster alone is left, or an empty box without one.
 */
import { useState } from "react";
import { appLog } from "@/platform/log";
import { classes } from "./classes";
import { animatedFallbackUrl } from "./media";
import { SilentVideo } from "./SilentVideo";
import { useIsNear } from "./useIsNear";

/**
 * Shared by all loop videos: the first refusal is logged, later ones are silent.
 */
let isRefusalLogged = false;

interface LoopVideoProps {
  src: string;
  poster?: string;
  className?: string;
  alt?: string;
  loop?: boolean;
  /** Cut to its box, or whole within it. */
  fit?: "cover" | "contain";
}

/** An animated picture: a muted video that exists only near the visible area, over its poster. */
export function LoopVideo({ src, poster, className, alt = "", loop = true, fit = "cover" }: LoopVideoProps) {
  // State and not a ref: storing the element renders again, which hands it to useIsNear.
  const [box, setBox] = useState<HTMLElement | null>(null);
  const isNear = useIsNear(box);
  // Keeps the source and not a flag, so a new one starts afresh: with "a" refused, a change to "b"
  // makes the comparison fail and the video is tried again. Only the latest refusal is remembered.
  const [refusedSrc, setRefusedSrc] = useState<string | null>(null);
  const [failedSrc, setFailedSrc] = useState<string | null>(null);
  const layer = classes("absolute inset-0 size-full", fit === "cover" ? "object-cover" : "object-contain");
  return (
    <span ref={setBox} className={classes("relative block overflow-hidden", className)}>
      {poster && <img src={poster} alt={alt} draggable={false} className={layer} />}
      {refusedSrc !== src && isNear && (
        <PlayingVideo
          key={src}
          src={src}
          loop={loop}
          label={poster ? "" : alt}
          hasPoster={Boolean(poster)}
          className={layer}
          onRefused={() => setRefusedSrc(src)}
        />
      )}
      {refusedSrc === src && failedSrc !== src && (
        <img
          src={animatedFallbackUrl(src)}
          alt=""
          draggable={false}
          className={layer}
          onError={() => setFailedSrc(src)}
        />
      )}
    </span>
  );
}

function PlayingVideo(props: {
  src: string;
  loop: boolean;
  /** The video's own label, for when there is no poster to carry it. */
  label: string;
  hasPoster: boolean;
  className: string;
  onRefused: () => void;
}) {
  // False again at every mount, so after a new source or a return into view the poster shows
  // through until playback starts.
  const [isPlaying, setPlaying] = useState(false);
  return (
    <SilentVideo
      src={props.src}
      loop={props.loop}
      aria-label={props.label || undefined}
      onPlaying={() => setPlaying(true)}
      onRefused={(reason) => {
        if (!isRefusalLogged) {
          isRefusalLogged = true;
          appLog.warn(`loop video: автозапуск запрещён (${reason || "?"}) — анимация картинкой`);
        }
        // Outside the check above: every instance must switch to its image, also when the log
        // stays silent.
        props.onRefused();
      }}
      className={classes(props.className, props.hasPoster && !isPlaying && "opacity-0")}
    />
  );
}
