import { type ComponentProps, useState } from "react";
import { useCachedImage } from "@/server/cache";
import { classes } from "./classes";
import { LoopVideo } from "./LoopVideo";
import { videoFromPoster } from "./media";
import { SkeletonLoader } from "./SkeletonLoader";

interface CachedMediaImageProps extends Omit<ComponentProps<"img">, "src" | "ref"> {
  src: string;
  /** Must set the size: the placeholder has none of its own. */
  className: string;
}

/** A picture out of the cache; a poster becomes its looping video. */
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
  const image = (look: string) => (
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
      className={classes("object-cover", look)}
    />
  );
  if (!wasLoading) return image(className);
  // fades in on the placeholder's ground: what lies behind, an aura for one, would flash between the two
  return (
    <span className={classes("block", isLoaded ? "transition-colors delay-300" : "bg-surface-4", className)}>
      {image(
        classes("size-full rounded-[inherit] transition-opacity duration-300", !isLoaded && "opacity-0"),
      )}
    </span>
  );
}
