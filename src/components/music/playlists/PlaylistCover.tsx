/*
 * Shows a playlist's picture, or a sign when it has no address. The choice goes by `url`, not by
 * the loaded picture, so a cover still on its way leaves a plain ground instead of flashing the
 * sign.
 */
import { ListMusic, Music } from "lucide-react";
import { classes } from "@/components/kit";
import { mediaUrl } from "@/server/api";
import { useCachedImage } from "@/server/cache";

interface PlaylistCoverProps {
  url?: string | null;
  isDefault?: boolean;
  /** Size and corners. */
  className?: string;
}

export function PlaylistCover({ url, isDefault, className }: PlaylistCoverProps) {
  // Called with null too, as a hook can't be skipped.
  const picture = useCachedImage(url ? mediaUrl(url) : null);
  const Sign = isDefault ? Music : ListMusic;
  return (
    <span className={classes("grid shrink-0 place-items-center overflow-hidden bg-current/12", className)}>
      {url ? (
        picture && <img src={picture} alt="" draggable={false} className="size-full object-cover" />
      ) : (
        <Sign aria-hidden className="size-1/2" />
      )}
    </span>
  );
}
