import type { ComponentProps } from "react";

/** A button that reads as a link inside a text. */
export function TextLink(props: ComponentProps<"button">) {
  return (
    <button
      type="button"
      {...props}
      className="touch-area text-left font-medium text-primary underline decoration-primary/40 underline-offset-4 hover:decoration-current"
    />
  );
}
