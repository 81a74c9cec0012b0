import type { ComponentProps } from "react";
import { classes } from "@/components/kit";

/** A button that reads like a link within a text. */
export function TextLink({ className, ...props }: ComponentProps<"button">) {
  return (
    <button
      type="button"
      {...props}
      className={classes(
        "touch-area rounded-[6px] text-left font-semibold text-primary underline decoration-primary/30 underline-offset-4 hover:decoration-current",
        className,
      )}
    />
  );
}
