/*
 * Picks a way to show a sticker by its file's address: a player for tgs, a looping video for mp4,
 * webm or a poster that has a video, and a cached picture for the rest. Each hook sits in a
 * component of its own, because StickerView returns early and hooks may not follow a condition.
 */
import { classes, LoopVideo, videoFromPoster } from "@/components/kit";
import { mediaUrl } from "@/server/api";
import { useCachedImage } from "@/server/cache";
import { isMp4Url, isTgsUrl, isWebmUrl } from "./kinds";
import { useLottie } from "./useLottie";

interface StickerViewProps {
  /** Where the file lies: on the server, or anywhere. */
  url: string;
  /** For screen readers. */
  alt?: string;
  className?: string;
  loop?: boolean;
}

/** A sticker of any kind, whole within its box. */
export function StickerView({ url, alt = "", className, loop = true }: StickerViewProps) {
  const src = mediaUrl(url);
  if (isTgsUrl(src)) return <AnimatedSticker src={src} alt={alt} className={className} loop={loop} />;
  // If the address is that of a poster, the video found from it plays and the address itself
  // serves as the poster.
  const video = videoFromPoster(src);
  if (video || isMp4Url(src) || isWebmUrl(src)) {
    return (
      <LoopVideo
        src={video ?? src}
        poster={video ? src : undefined}
        alt={alt}
        loop={loop}
        className={className}
        fit="contain"
      />
    );
  }
  return <CachedStickerImage src={src} alt={alt} className={className} />;
}

type FileProps = Omit<StickerViewProps, "url"> & { src: string };

function AnimatedSticker({ src, alt, className, loop }: FileProps) {
  const [box, hasFailed] = useLottie<HTMLDivElement>(src, { loop });
  if (hasFailed) {
    return (
      <div title={alt} className={classes("grid place-items-center text-large", className)}>
        🎞
      </div>
    );
  }
  // Has no children of its own: the player fills this element through the ref.
  return <div ref={box} role="img" aria-label={alt} className={className} />;
}

function CachedStickerImage({ src, alt, className }: FileProps) {
  const address = useCachedImage(src);
  // Holds the sticker's place with the same classes until there is an address, so the layout
  // doesn't jump.
  if (!address) return <div aria-hidden className={className} />;
  return <img src={address} alt={alt} draggable={false} className={classes("object-contain", className)} />;
}
