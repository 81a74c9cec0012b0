import { useCallback, useEffect, useRef, useState } from "react";
import { appLog } from "@/platform/log";
import { classes } from "./classes";
import { animatedFallbackUrl } from "./media";

const NEAR_PX = 100;
let isRefusalLogged = false;

function useIsNear(element: HTMLElement | null): boolean {
  const [isNear, setNear] = useState(typeof IntersectionObserver === "undefined");
  useEffect(() => {
    if (!element || typeof IntersectionObserver === "undefined") return;
    const observer = new IntersectionObserver((entries) => setNear(entries.at(-1)?.isIntersecting ?? false), {
      rootMargin: `${NEAR_PX}px`,
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [element]);
  return isNear;
}

export interface LoopVideoProps {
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
  const [box, setBox] = useState<HTMLElement | null>(null);
  const isNear = useIsNear(box);
  const [refusedSrc, setRefusedSrc] = useState<string | null>(null);
  const [failedSrc, setFailedSrc] = useState<string | null>(null);
  const refuse = useCallback(() => setRefusedSrc(src), [src]);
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
          onRefused={refuse}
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
  /** Said of the video where no poster carries it. */
  label: string;
  hasPoster: boolean;
  className: string;
  onRefused: () => void;
}) {
  const { src, loop, hasPoster, onRefused } = props;
  const [isPlaying, setPlaying] = useState(false);
  const video = useRef<HTMLVideoElement>(null);

  useEffect(() => {
    const element = video.current;
    if (!element) return;
    let isShown = true;
    const play = () => {
      element.play().catch((error: unknown) => {
        const name = error instanceof Error || error instanceof DOMException ? error.name : "";
        if (!isShown || name === "AbortError") return;
        if (!isRefusalLogged) {
          isRefusalLogged = true;
          appLog.warn(`loop video: автозапуск запрещён (${name || "?"}) — анимация картинкой`);
        }
        onRefused();
      });
    };
    if (element.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) play();
    else element.addEventListener("loadeddata", play, { once: true });
    return () => {
      isShown = false;
      element.removeEventListener("loadeddata", play);
    };
  }, [onRefused]);

  return (
    <video
      ref={(element) => {
        video.current = element;
        // React sets the property only; some phones play nothing without the attribute
        if (element) element.defaultMuted = true;
      }}
      src={src}
      loop={loop}
      muted
      autoPlay
      playsInline
      preload="auto"
      disablePictureInPicture
      disableRemotePlayback
      tabIndex={-1}
      aria-label={props.label || undefined}
      onPlaying={() => setPlaying(true)}
      className={classes(props.className, hasPoster && !isPlaying && "opacity-0")}
    />
  );
}
