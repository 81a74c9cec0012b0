import { useEffect, useRef } from "react";
import { classes } from "@/components/kit";

interface StreamVideoProps {
  stream: MediaStream;
  /** The whole picture, with room beside it; else it fills its place. */
  isWhole?: boolean;
  isMirrored?: boolean;
  className?: string;
}

/** A picture without its sound: `RemoteAudio` plays that. */
export function StreamVideo({ stream, isWhole, isMirrored, className }: StreamVideoProps) {
  const video = useRef<HTMLVideoElement>(null);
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
      className={classes(
        "size-full bg-black",
        isWhole ? "object-contain" : "object-cover",
        isMirrored && "-scale-x-100",
        className,
      )}
    />
  );
}
