import type { ComponentProps } from "react";
import { classes } from "./classes";

/** A small filled mark: an unread count, "new". `quiet` for what asks for no attention, as in muted chats. */
export function Badge({ quiet = false, className, ...props }: ComponentProps<"span"> & { quiet?: boolean }) {
  return (
    <span
      {...props}
      className={classes(
        "figures inline-grid h-5 min-w-5 shrink-0 place-items-center rounded-pill px-1.5 text-tiny font-semibold",
        quiet ? "bg-surface-4 text-foreground" : "bg-accent text-accent-foreground",
        className,
      )}
    />
  );
}

/** One of several filters or sections, the chosen one filled. */
export function Chip({ chosen, className, ...props }: ComponentProps<"button"> & { chosen: boolean }) {
  return (
    <button
      type="button"
      aria-pressed={props.role === "tab" ? undefined : chosen}
      {...props}
      className={classes(
        "press touch-area inline-flex h-8 shrink-0 items-center gap-1.5 rounded-control px-3.5 text-small font-medium whitespace-nowrap",
        chosen ? "bg-accent text-accent-foreground" : "bg-surface-4/70 text-foreground hover:bg-surface-4",
        className,
      )}
    />
  );
}
