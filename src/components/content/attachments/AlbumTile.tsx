import { ImageOff } from "lucide-react";
import { useState } from "react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { MediaDims } from "./boxes";
import { isVideoFile } from "./kinds";
import { LoadingPicture } from "./LoadingPicture";
import { type LocalMedia, useAttachedMedia, usePoster } from "./useAttachedMedia";
import { VideoPreview } from "./VideoPreview";

/** One picture or video of an album. */
export interface MediaItem {
  /** The id of the message or post that carries it. */
  id: string;
  /** The media reference; empty when there is none yet. */
  raw: string;
  name: string | null;
  dims: MediaDims | null;
  /** The media reference of a video's still picture. */
  poster: string | null;
  /** The small picture that stands in while the real one loads. */
  preview: string | null;
  /** Still being sent. */
  pending: boolean;
  /** -1 queued, -2 being processed by the server, 0 to 100 percent. */
  progress: number | null;
  failed: boolean;
}

export type OpenItem = (url: string, name: string, id: string) => void;

/** What lies over a tile while its file goes up; null for nothing. */
export function uploadMark({ pending, progress, failed }: MediaItem, t: (text: string) => string) {
  if (!pending || progress === null) return null;
  if (failed) return "✕";
  if (progress === -1) return t("ждёт");
  if (progress === -2) return t("сжатие");
  return progress < 100 ? `${progress}%` : "…";
}

interface AlbumTileProps {
  item: MediaItem;
  localMap?: LocalMedia;
  onOpen?: OpenItem;
  /** Fills its cell; else it is a square. */
  fill?: boolean;
}

export function AlbumTile({ item, localMap, onOpen, fill = false }: AlbumTileProps) {
  const t = useT();
  const { id, raw, name, poster } = item;
  const isVideo = isVideoFile(name, raw);
  const media = useAttachedMedia(raw, { localMap, seenKey: isVideo ? poster : raw });
  const still = usePoster(isVideo ? poster : null, media.isWanted);
  const mark = uploadMark(item, t);
  const [isBroken, setBroken] = useState(false);
  return (
    <div
      ref={media.attach}
      className={classes("relative overflow-hidden bg-ink/8", fill ? "size-full" : "aspect-square")}
    >
      {isVideo ? (
        <VideoPreview
          {...still}
          raw={raw}
          src={media.url}
          cover
          isCovered={mark !== null}
          seenKey={poster}
          onVideoError={media.recover}
        />
      ) : (
        <LoadingPicture
          media={media}
          raw={raw}
          alt={name ?? ""}
          preview={item.preview}
          onOpen={onOpen && ((url) => onOpen(url, name || "image", id))}
          onError={() => setBroken(true)}
        />
      )}
      {isBroken && (
        <span className="pointer-events-none absolute inset-0 grid place-content-center justify-items-center gap-1 bg-card p-2 text-tiny text-muted-foreground">
          <ImageOff aria-hidden size={22} />
          <span className="line-clamp-2 text-center wrap-anywhere">{name || t("Изображение")}</span>
        </span>
      )}
      {mark && (
        <span className="figures pointer-events-none absolute inset-0 grid place-items-center bg-black/45 text-row font-bold text-white">
          {mark}
        </span>
      )}
    </div>
  );
}
