import { type ComponentProps, useState } from "react";
import { useCachedImage } from "@/server/cache";
import { classes } from "./classes";
import { LoopVideo } from "./LoopVideo";
import { videoFromPoster } from "./media";
import { SkeletonLoader } from "./SkeletonLoader";

interface CachedMediaImageProps extends Omit<ComponentProps<"img">, "src" | "ref"> {
  src: string;
}

/** A picture without a box of its own; a poster becomes its looping video. */
export function CachedMediaImage({ src, className, alt = "", ...picture }: CachedMediaImageProps) {
  const address = useCachedImage(src);
  const [wasLoading, setWasLoading] = useState(false);
  const [isLoaded, setLoaded] = useState(false);
  if (!address) {
    if (!wasLoading) setWasLoading(true);
    if (isLoaded) setLoaded(false);
    return <SkeletonLoader className={className} />;
  }
  const video = videoFromPoster(src);
  if (video) return <LoopVideo src={video} poster={address} alt={alt} className={className} />;
  return (
    <img
      loading="lazy"
      decoding="async"
      {...picture}
      src={address}
      alt={alt}
      draggable={false}
      onLoad={(event) => {
        setLoaded(true);
        picture.onLoad?.(event);
      }}
      className={classes(
        "object-cover",
        wasLoading && "transition-opacity duration-300",
        wasLoading && !isLoaded && "opacity-0",
        className,
      )}
    />
  );
}
