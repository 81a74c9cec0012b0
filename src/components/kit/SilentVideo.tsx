import { type ComponentProps, type RefObject, useEffect, useEffectEvent, useRef } from "react";

interface SilentVideoProps extends Omit<ComponentProps<"video">, "ref" | "src" | "muted"> {
  src: string;
  /** Pauses the video. */
  isHeld?: boolean;
  /** The platform lets nothing start by itself (power saving); called with the reason's name. */
  onRefused: (reason: string) => void;
  ref?: RefObject<HTMLVideoElement | null>;
}

/** A moving picture: a video without sound that starts as soon as it has something to show. */
export function SilentVideo({ isHeld = false, onRefused, ref, ...props }: SilentVideoProps) {
  const ownRef = useRef<HTMLVideoElement>(null);
  const video = ref ?? ownRef;
  const tellRefused = useEffectEvent(onRefused);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another source starts anew
  useEffect(() => {
    const element = video.current;
    if (!element) return;
    if (isHeld) {
      element.pause();
      return;
    }
    let isWanted = true;
    const play = () => {
      element.play().catch((error: unknown) => {
        const name = error instanceof Error || error instanceof DOMException ? error.name : "";
        if (isWanted && name !== "AbortError") tellRefused(name);
      });
    };
    if (element.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) play();
    else element.addEventListener("loadeddata", play, { once: true });
    return () => {
      isWanted = false;
      element.removeEventListener("loadeddata", play);
    };
  }, [video, props.src, isHeld]);

  return (
    <video
      ref={(element) => {
        video.current = element;
        // React sets the property only; some phones play nothing without the attribute
        if (element) element.defaultMuted = true;
      }}
      autoPlay={!isHeld}
      playsInline
      preload="auto"
      disablePictureInPicture
      disableRemotePlayback
      tabIndex={-1}
      {...props}
      muted
    />
  );
}
