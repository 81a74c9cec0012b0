/*
 * Draws one kept picture as a button, with its vibe count in a corner. The stored file URL passes
 * through useSignedMediaState, and the tile shimmers until that yields an address to load.
 */
import { Heart } from "lucide-react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import type { SavedImage } from "@/server/api/records";
import { useSignedMediaState } from "@/server/media";

interface SavedImageTileProps {
  item: SavedImage;
  /** Size and shape. */
  className?: string;
  onClick: () => void;
}

/** A kept picture as grids and previews show it. */
export function SavedImageTile({ item, className, onClick }: SavedImageTileProps) {
  const t = useT();
  // Without a url no img is rendered, so the browser never requests an empty source. When loading
  // fails, recover is called, and the tile follows whatever url the hook gives next.
  const { url, recover } = useSignedMediaState(item.file_url);
  // A missing count becomes 0, which hides the badge.
  const { vibes = 0 } = item;
  return (
    <button
      type="button"
      aria-label={item.file_name || t("Сохранёнка")}
      onClick={onClick}
      className={classes(
        "focus-inside relative block overflow-hidden bg-surface-4",
        !url && "shimmer",
        className,
      )}
    >
      {url && (
        <img
          src={url}
          alt=""
          loading="lazy"
          decoding="async"
          draggable={false}
          onError={() => void recover()}
          className="size-full object-cover"
        />
      )}
      {vibes > 0 && (
        <span className="figures absolute bottom-1.5 left-1.5 inline-flex items-center gap-1 rounded-pill bg-black/50 px-2 py-0.5 text-tiny font-semibold text-white">
          <Heart size={11} className={item.vibed ? "fill-[#ff3b5c] text-[#ff3b5c]" : "fill-current"} />
          {vibes}
        </span>
      )}
    </button>
  );
}
