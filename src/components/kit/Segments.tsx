import { ToggleGroup } from "radix-ui";
import { classes } from "./classes";

interface SegmentsProps<Value extends string> {
  /** What is chosen here, in words. */
  label: string;
  value: Value;
  /** Each with its text. */
  options: ReadonlyArray<readonly [value: Value, text: string]>;
  onValueChange: (value: Value) => void;
  className?: string;
}

/** One of a few things, side by side; the arrow keys go from one to the next. */
export function Segments<Value extends string>({
  label,
  value,
  options,
  onValueChange,
  className,
}: SegmentsProps<Value>) {
  return (
    <ToggleGroup.Root
      type="single"
      aria-label={label}
      value={value}
      // empty after a tap on the chosen option, which stays chosen
      onValueChange={(next) => next && onValueChange(next as Value)}
      className={classes(
        "flex flex-wrap gap-1 rounded-[min(var(--control-corner),1.375rem)] bg-surface-4 p-1",
        className,
      )}
    >
      {options.map(([option, text]) => (
        <ToggleGroup.Item
          key={option}
          value={option}
          className="touch-area min-h-8 flex-1 basis-auto rounded-control px-[min(0.5rem,2vw)] text-row font-medium whitespace-nowrap text-muted-foreground transition-colors data-[state=on]:lift-1 data-[state=on]:bg-card data-[state=on]:text-foreground"
        >
          {text}
        </ToggleGroup.Item>
      ))}
    </ToggleGroup.Root>
  );
}
