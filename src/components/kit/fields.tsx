import { ChevronDown } from "lucide-react";
import { Label as Toolkit } from "radix-ui";
import type { ComponentProps } from "react";
import { classes } from "./classes";
import { FIELD } from "./SearchField";

/** A text field of one line. */
export function Input({ className, ...props }: ComponentProps<"input">) {
  return <input {...props} className={classes(FIELD, "peer h-10", className)} />;
}

/** A text field that grows with its text up to its maximum height. */
export function TextArea({ className, ...props }: ComponentProps<"textarea">) {
  return (
    <textarea
      rows={2}
      {...props}
      className={classes(FIELD, "peer field-sizing-content max-h-60 resize-none py-2", className)}
    />
  );
}

/** Names a field; pale while its field, before, after or inside it, is disabled. */
export function Label({ className, ...props }: ComponentProps<typeof Toolkit.Root>) {
  return (
    <Toolkit.Root
      {...props}
      className={classes(
        "text-small font-medium peer-disabled:opacity-50 has-disabled:opacity-50 [&:has(+:disabled)]:opacity-50",
        className,
      )}
    />
  );
}

interface SwitchProps extends Omit<ComponentProps<"button">, "onChange" | "value" | "role"> {
  checked: boolean;
  onCheckedChange: (checked: boolean) => void;
}

/** On or off, at once. Give it a label: "aria-label", "aria-labelledby" or a Label around it. */
export function Switch({ checked, onCheckedChange, className, ...props }: SwitchProps) {
  return (
    <button
      type="button"
      {...props}
      role="switch"
      aria-checked={checked}
      onClick={(event) => {
        props.onClick?.(event);
        if (!event.defaultPrevented) onCheckedChange(!checked);
      }}
      className={classes(
        "touch-area inline-flex h-7 w-12 shrink-0 items-center rounded-pill p-0.5 transition-colors disabled:opacity-50",
        checked ? "bg-primary" : "bg-ink/25",
        className,
      )}
    >
      <span
        className={classes(
          "lift-1 size-6 rounded-pill transition-transform duration-normal",
          checked ? "translate-x-5 bg-primary-foreground" : "bg-white",
        )}
      />
    </button>
  );
}

interface SliderProps
  extends Omit<ComponentProps<"input">, "type" | "value" | "onChange" | "min" | "max" | "step"> {
  value: number;
  onValueChange: (value: number) => void;
  min?: number;
  max?: number;
  step?: number;
}

/** A number between two ends, drawn in the text's colour, the main one unless told otherwise. Give it a label. */
export function Slider({
  value,
  onValueChange,
  min = 0,
  max = 100,
  step,
  className,
  style,
  ...props
}: SliderProps) {
  // the grip stands on a step, whatever the value
  const place = step ? Math.round((value - min) / step) * step : value - min;
  const share = Math.min(1, Math.max(0, place / (max - min)));
  return (
    <input
      {...props}
      type="range"
      min={min}
      max={max}
      step={step}
      value={value}
      onChange={(event) => onValueChange(Number(event.target.value))}
      style={{ ...style, ["--share" as string]: share }}
      className={classes(
        "slider h-11 min-w-0 text-primary disabled:cursor-not-allowed disabled:opacity-50",
        className,
      )}
    />
  );
}

interface SelectProps extends Omit<ComponentProps<"select">, "value" | "onChange"> {
  value: string;
  onValueChange: (value: string) => void;
}

/** A drop-down with the system's own list; its children are options. Give it a label. */
export function Select({ value, onValueChange, className, children, ...props }: SelectProps) {
  return (
    <span className={classes("relative inline-grid min-w-0", className)}>
      <select
        {...props}
        value={value}
        onChange={(event) => onValueChange(event.target.value)}
        className="h-10 w-full min-w-0 appearance-none truncate rounded-input border border-border bg-surface-3 pr-9 pl-4 text-row text-foreground transition-colors disabled:opacity-50 [&>option]:bg-popover [&>option]:text-popover-foreground"
      >
        {children}
      </select>
      <ChevronDown
        size={18}
        aria-hidden
        className="pointer-events-none absolute inset-y-0 right-3 my-auto text-muted-foreground"
      />
    </span>
  );
}
