/*
 * Puts default classes on the three parts of the Radix avatar. The root sets the size and clips to
 * the rounded corners, while picture and fallback fill it, so a size is given on the root alone.
 */
import { Avatar as Toolkit } from "radix-ui";
import type { ComponentProps } from "react";
import { classes } from "./classes";

/** The toolkit's avatar in our look, for pictures that take their own fallback. */
export function AvatarRoot({ className, ...props }: ComponentProps<typeof Toolkit.Root>) {
  // The className is taken out of the props first, so the later spread can't replace the joined
  // classes.
  return (
    <Toolkit.Root
      className={classes("relative flex size-10 shrink-0 overflow-hidden rounded-avatar", className)}
      {...props}
    />
  );
}
/**
 * Without an alt the picture counts as decoration, and screen readers pass over it.
 */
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
