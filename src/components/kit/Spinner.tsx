import { classes } from "./classes";

/** A turning ring in the current text colour, for work that takes a moment. Its owner says in words what runs. */
export function Spinner({ className }: { className?: string }) {
  return (
    <span
      aria-hidden
      className={classes(
        "spinner block size-5 shrink-0 rounded-pill border-2 border-current border-r-transparent",
        className,
      )}
    />
  );
}
