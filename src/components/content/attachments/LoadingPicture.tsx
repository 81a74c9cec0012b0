import { useState } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { markMediaShown, withMediaUrl } from "@/server/media";
import { BlurredPreview, MediaPlaceholder } from "./placeholders";
import type { AttachedMedia } from "./useAttachedMedia";

interface LoadingPictureProps {
  media: AttachedMedia;
  raw: string;
  alt: string;
  preview?: string | null;
  onOpen?: (url: string) => void;
  /** It can't be shown, with a new address neither. */
  onError?: () => void;
}

/** Fills its box: a stand-in first, then the picture, which opens at a tap. */
export function LoadingPicture({ media, raw, alt, preview, onOpen, onError }: LoadingPictureProps) {
  const t = useT();
  const { url, wasShown, isLocal, recover } = media;
  const [isInstant] = useState(wasShown || isLocal);
  const [isLoaded, setLoaded] = useState(isInstant);
  return (
    <>
      {!isLoaded && (preview ? <BlurredPreview src={preview} /> : <MediaPlaceholder />)}
      {url && (
        <button
          type="button"
          aria-label={alt || t("Изображение")}
          disabled={!onOpen}
          onClick={(event) => {
            event.stopPropagation();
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
            onLoad={() => {
              setLoaded(true);
              markMediaShown(raw);
            }}
            onError={async () => {
              if (!(await recover())) onError?.();
            }}
            className={classes(
              "size-full object-cover",
              !isInstant && "transition-opacity duration-normal",
              !isLoaded && "opacity-0",
            )}
          />
        </button>
      )}
    </>
  );
}
