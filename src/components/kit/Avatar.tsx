import { mediaUrl } from "@/server/http";
import { avatarLook, DefaultAvatarShape } from "./avatar-shapes";
import { CachedMediaImage } from "./CachedMediaImage";
import { classes } from "./classes";

interface AvatarProps {
  /** Of the user or chat: decides the drawing where there is no picture. */
  id?: string | null;
  avatarUrl?: string | null;
  /** Sets the size; 40 px without. */
  className?: string;
}

/** A user or chat: pictures are rounded squares, drawings for people without one are circles. */
export function Avatar({ id, avatarUrl, className }: AvatarProps) {
  if (avatarUrl) {
    return (
      <CachedMediaImage
        src={mediaUrl(avatarUrl)}
        className={classes("size-10 shrink-0 rounded-avatar object-cover", className)}
      />
    );
  }
  return (
    <DefaultAvatarShape
      {...avatarLook(id)}
      // Lists are full of these: no extra element for the ground, and no clipping. The outline keeps shapes visible on
      // themes whose ground has the same colour.
      className={classes(
        "block size-10 shrink-0 overflow-visible rounded-pill bg-surface-4 stroke-ink/60 stroke-4 [paint-order:stroke]",
        className,
      )}
    />
  );
}
