import { Avatar as Toolkit } from "radix-ui";
import type { ComponentProps } from "react";
import { mediaUrl } from "@/server/http";
import { avatarLook, DefaultAvatarShape } from "./avatar-shapes";
import { classes } from "./classes";
import { CachedMediaImage } from "./pictures";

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
    <span
      aria-hidden
      className={classes("block size-10 shrink-0 overflow-hidden rounded-pill bg-surface-4", className)}
    >
      <DefaultAvatarShape {...avatarLook(id)} />
    </span>
  );
}

/** The toolkit's avatar in our look, for pictures that take their own fallback. */
export function AvatarRoot({ className, ...props }: ComponentProps<typeof Toolkit.Root>) {
  return (
    <Toolkit.Root
      className={classes("relative flex size-10 shrink-0 overflow-hidden rounded-avatar", className)}
      {...props}
    />
  );
}
export function AvatarImage({ className, alt = "", ...props }: ComponentProps<typeof Toolkit.Image>) {
  return <Toolkit.Image alt={alt} className={classes("size-full object-cover", className)} {...props} />;
}
export function AvatarFallback({ className, ...props }: ComponentProps<typeof Toolkit.Fallback>) {
  return (
    <Toolkit.Fallback
      className={classes(
        "grid size-full place-items-center bg-surface-4 font-semibold text-foreground",
        className,
      )}
      {...props}
    />
  );
}
