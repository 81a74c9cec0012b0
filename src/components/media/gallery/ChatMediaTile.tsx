/*
 * Draws one square of the photo or video grid as a button around a lazily loaded picture. The
 * picture's address comes from the signed media state, and a failed load calls that state's
 * recover; until there is an address, only the plain background shows.
 */
import { Play } from "lucide-react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import { useSignedMediaState } from "@/server/media";
import { formatMediaDuration } from "./texts";

interface ChatMediaTileProps {
  row: Message;
  isVideo: boolean;
  onClick: () => void;
}

export function ChatMediaTile({ row, isVideo, onClick }: ChatMediaTileProps) {
  const t = useT();
  // A video shows its still: video_poster steps in when poster_url is missing or empty. A photo
  // shows the file itself.
  const { url, recover } = useSignedMediaState(isVideo ? row.poster_url || row.video_poster : row.file_url);
  // An unknown duration gives an empty text, so the badge keeps just its play icon.
  const duration = formatMediaDuration(row.video_duration);
  return (
    <button
      type="button"
      aria-label={isVideo ? t("Видео") : t("Фото")}
      onClick={onClick}
      className="focus-inside relative block aspect-square w-full overflow-hidden bg-surface-4"
    >
      {url && (
        <img
          src={url}
          alt=""
          loading="lazy"
          decoding="async"
          draggable={false}
          onError={() => void recover()}
          className={classes("size-full object-cover", row.video_url && row.video_mirror && "-scale-x-100")}
        />
      )}
      {isVideo && (
        <span className="figures absolute bottom-1.5 left-1.5 inline-flex items-center gap-1 rounded-pill bg-black/50 px-2 py-0.5 text-tiny font-semibold text-white">
          <Play size={10} className="fill-current" />
          {duration}
        </span>
      )}
    </button>
  );
}
