import { useEffect, useRef, useState } from "react";
import { classes } from "@/components/kit";

interface StreamVideoProps {
  stream: MediaStream;
  /** The whole picture, with room beside it; else it fills its place. */
  isWhole?: boolean;
  isMirrored?: boolean;
  className?: string;
}

/** A picture without its sound: `RemoteAudio` plays that. What lies below it can be seen until the first frame is there. */
export function StreamVideo({ stream, isWhole, isMirrored, className }: StreamVideoProps) {
  const video = useRef<HTMLVideoElement>(null);
  const [hasFrame, setHasFrame] = useState(false);
  useEffect(() => {
    const element = video.current!;
    element.srcObject = stream;
    void element.play().catch(() => {});
    return () => {
      element.srcObject = null;
    };
  }, [stream]);
  return (
    <video
      ref={video}
      muted
      playsInline
      autoPlay
      onLoadedData={() => setHasFrame(true)}
      className={classes(
        "relative size-full bg-black transition-opacity duration-normal",
        !hasFrame && "opacity-0",
        isWhole ? "object-contain" : "object-cover",
        isMirrored && "-scale-x-100",
        className,
      )}
    />
  );
}
