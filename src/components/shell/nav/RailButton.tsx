import type { ComponentProps } from "react";
import { classes } from "@/components/kit";

/** Small, since many stand in a narrow rail; a finger gets its 44 px. */
export const RAIL_BUTTON =
  "press grid size-8 shrink-0 place-items-center rounded-pill text-ink hover:bg-ink/8 disabled:opacity-50 pointer-coarse:size-11";

export function RailButton({
  label,
  className,
  ...props
}: { label: string } & Omit<ComponentProps<"button">, "aria-label" | "title">) {
  return (
    <button
      type="button"
      {...props}
      title={label}
      aria-label={label}
      className={classes(RAIL_BUTTON, className)}
    />
  );
}
