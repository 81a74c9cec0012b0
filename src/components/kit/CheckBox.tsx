import type { ComponentProps } from "react";
import { classes } from "./classes";

interface CheckBoxProps extends Omit<ComponentProps<"input">, "type" | "onChange"> {
  checked: boolean;
  onCheckedChange: (checked: boolean) => void;
}

/** A box with its text, for a choice that goes along with something else; a `Switch` acts at once. */
export function CheckBox({ checked, onCheckedChange, className, children, ...props }: CheckBoxProps) {
  return (
    <label
      className={classes("flex min-h-8 items-start gap-2.5 py-1 text-row has-disabled:opacity-50", className)}
    >
      <input
        {...props}
        type="checkbox"
        checked={checked}
        onChange={(event) => onCheckedChange(event.target.checked)}
        className="mt-px size-[18px] shrink-0 accent-primary"
      />
      <span className="min-w-0">{children}</span>
    </label>
  );
}
