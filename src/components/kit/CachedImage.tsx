/*
 * Shows a picture whose address comes from the image cache. While the address is empty only the
 * placeholder is drawn; once there is one, the img element mounts unseen and its load or error
 * event decides what shows.
 */
import { type ComponentProps, useEffect, useState } from "react";
import { useCachedImage } from "@/server/cache";
import { classes } from "./classes";
import { SkeletonLoader } from "./SkeletonLoader";

type PictureState = "loading" | "loaded" | "failed";

interface CachedImageProps extends Omit<ComponentProps<"img">, "src" | "ref"> {
  src: string;
  imgClassName?: string;
  /**
   * Called with false after mounting, then when the picture turns loaded or stops being so. A
   * failure while loading brings no further call.
   */
  onReady?: (loaded: boolean) => void;
}

/** A picture through the image cache: a placeholder first, then a fade; a picture at hand shows at once. */
export function CachedImage({
  src,
  className,
  imgClassName,
  onReady,
  alt = "",
  ...picture
}: CachedImageProps) {
  const address = useCachedImage(src);
  // Only the first render decides this: an address already there means no fade.
  const [isInstant, setInstant] = useState(address !== "");
  const [state, setState] = useState<PictureState>("loading");
  // The address has gone, so the next picture starts over with placeholder and fade. Setting state
  // while rendering is fine here because the condition is false once both are reset.
  if (!address && (isInstant || state !== "loading")) {
    setInstant(false);
    setState("loading");
  }
  const isLoaded = state === "loaded";

  // biome-ignore lint/correctness/useExhaustiveDependencies: tells of changes, not of a new listener
  useEffect(() => onReady?.(isLoaded), [isLoaded]);

  return (
    <div className={classes("relative overflow-hidden", className)}>
      {state === "loading" && <SkeletonLoader className="absolute inset-0" />}
      {state === "failed" && <div className="absolute inset-0 bg-surface-4" />}
      {address && (
        <img
          {...picture}
          src={address}
          alt={alt}
          onLoad={(event) => {
            // This handler replaces the caller's from the spread, so it has to pass the event on.
            setState("loaded");
            picture.onLoad?.(event);
          }}
          onError={(event) => {
            setState("failed");
            picture.onError?.(event);
          }}
          className={classes(
            "absolute inset-0 size-full object-cover",
            !isInstant && "transition-opacity duration-300",
            !isLoaded && "opacity-0",
            imgClassName,
          )}
        />
      )}
    </div>
  );
}
