import { ImageOff } from "lucide-react";
import { useState } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { keepPicture } from "@/platform/pictures";
import { markMediaShown, withMediaUrl } from "@/server/media";
import { BlurredPreview, MediaPlaceholder } from "./placeholders";
import type { AttachedMedia } from "./useAttachedMedia";

interface LoadingPictureProps {
  media: AttachedMedia;
  raw: string;
  alt: string;
  preview?: string | null;
  /** In the middle of its box, no larger than it is; else it fills the box. */
  whole?: boolean;
  onOpen?: (url: string) => void;
  /** It can't be shown, with a new address neither. */
  onError?: () => void;
}

/** Fills its box: a stand-in first, then the picture, which opens at a tap. */
export function LoadingPicture({ media, raw, alt, preview, whole, onOpen, onError }: LoadingPictureProps) {
  const t = useT();
  const { url, wasShown, isLocal, recover } = media;
  // Held in state to keep its value from the first draw: if wasShown turned true after the load,
  // the transition class would go in the middle of the fade.
  const [isInstant] = useState(wasShown || isLocal);
  const [isLoaded, setLoaded] = useState(isInstant);
  const [isBroken, setBroken] = useState(false);
  const isComing = !isLoaded && !isBroken && !media.failed;
  return (
    <>
      {isBroken && !onError && (
        <span className="absolute inset-0 grid content-center justify-items-center gap-1 p-2 text-center text-tiny">
          <ImageOff aria-hidden size={20} />
          <span className="line-clamp-2 [overflow-wrap:anywhere]">{alt}</span>
        </span>
      )}
      {isComing && (preview ? <BlurredPreview src={preview} /> : <MediaPlaceholder />)}
      {url && (
        <button
          type="button"
          aria-label={alt || t("Изображение")}
          disabled={!onOpen}
          onClick={(event) => {
            event.stopPropagation();
            // Asks by the reference and doesn't reuse `url`, since a signed address may have run
            // out after the picture was loaded.
            withMediaUrl(raw, (address) => onOpen?.(address));
          }}
          className="focus-inside absolute inset-0"
        >
          <img
            src={url}
            alt={alt}
            loading={wasShown ? "eager" : "lazy"}
            decoding={wasShown ? "sync" : "async"}
            draggable={false}
            onLoad={(event) => {
              keepPicture(event);
              setLoaded(true);
              markMediaShown(raw);
            }}
            onError={async () => {
              // True means that there is another address to try: the image stays, and its next
              // load or error decides. Only after false does the sign, or the caller's
              // replacement, take over.
              if (await recover()) return;
              setBroken(true);
              onError?.();
            }}
            className={classes(
              whole
                ? "absolute inset-0 m-auto max-h-full max-w-full rounded-[10px]"
                : "size-full object-cover",
              !isInstant && "transition-opacity duration-normal",
              !isLoaded && "opacity-0",
            )}
          />
        </button>
      )}
    </>
  );
}
