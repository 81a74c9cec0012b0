import { useEffect, useRef, useState } from "react";
import { classes, SilentVideo } from "@/components/kit";
import { Cleanup, listen } from "@/platform/cleanup";

interface VideoWallpaperProps {
  src: string;
  /** Still frame; empty when there is none. */
  poster: string;
  /** Moving picture for where the video may not start by itself; empty when there is none. */
  anim: string;
  isActive: boolean;
}

type Playback = "still" | "playing" | "refused" | "failed";

/** A video behind a chat, over its still frame. Mounted anew for every source. */
export function VideoWallpaper({ src, poster, anim, isActive }: VideoWallpaperProps) {
  const [playback, setPlayback] = useState<Playback>("still");
  const [isRefused, setRefused] = useState(false);
  const video = useRef<HTMLVideoElement>(null);

  // a video that the platform refused may play after a touch; one try is enough
  useEffect(() => {
    if (!isRefused) return;
    const touched = new Cleanup();
    const start = () => {
      touched.run();
      video.current?.play().catch(() => {});
    };
    touched.add(listen(window, "touchend", start, { passive: true }));
    touched.add(listen(window, "pointerdown", start, { passive: true }));
    return () => touched.run();
  }, [isRefused]);

  const layer = "absolute inset-0 size-full object-cover";
  return (
    <>
      {poster && <img src={poster} alt="" draggable={false} className={layer} />}
      {anim && playback === "refused" && <img src={anim} alt="" draggable={false} className={layer} />}
      {playback !== "failed" && (
        <SilentVideo
          ref={video}
          src={src}
          loop
          isHeld={!isActive}
          onPlaying={() => setPlayback("playing")}
          onPause={() => setPlayback("still")}
          onError={() => setPlayback("failed")}
          onRefused={() => {
            setPlayback("refused");
            setRefused(true);
          }}
          className={classes(layer, "transition-opacity duration-500", playback !== "playing" && "opacity-0")}
        />
      )}
    </>
  );
}
