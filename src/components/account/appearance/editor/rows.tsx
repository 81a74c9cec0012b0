import { useId } from "react";
import { Slider } from "@/components/kit";

interface SliderRowProps {
  label: string;
  value: number;
  limits: readonly [least: number, most: number];
  step?: number;
  unit?: string;
  onChange: (value: number) => void;
}

/** Shows the theme's own number, which may lie between two steps, until somebody moves it. */
export function SliderRow({ label, value, limits, step = 1, unit = "px", onChange }: SliderRowProps) {
  const id = useId();
  const [min, max] = limits;
  return (
    <div className="grid grid-cols-[minmax(0,1fr)_auto] items-center gap-x-3 px-4 pt-2.5">
      <label htmlFor={id} className="text-row">
        {label}
      </label>
      <span className="figures text-small text-muted-foreground">{unit ? `${value} ${unit}` : value}</span>
      <Slider
        id={id}
        min={min}
        max={max}
        step={step}
        value={value}
        onValueChange={onChange}
        className="col-span-2 h-10 w-full"
      />
    </div>
  );
}

interface ColorRowProps {
  label: string;
  /** "#RRGGBB" */
  color: string;
  onChange: (color: string) => void;
}

/** Opens the system's own colour chooser. */
export const ColorRow = ({ label, color, onChange }: ColorRowProps) => (
  <label className="focus-inside flex min-h-[51px] cursor-pointer flex-wrap items-center gap-x-3 px-4 py-2 transition-colors hover:bg-ink/4">
    <span className="min-w-24 flex-1 text-row">{label}</span>
    <span aria-hidden className="figures text-small text-muted-foreground">
      {color}
    </span>
    <input
      type="color"
      aria-label={label}
      // the browser gives lower case: compared with upper case, the same colour would count as a change
      value={color.toLowerCase()}
      onChange={(event) => onChange(event.target.value.toUpperCase())}
      className="h-8 w-11 shrink-0 cursor-pointer appearance-none overflow-hidden rounded-[10px] border border-ink/20 bg-transparent p-0 [&::-moz-color-swatch]:border-0 [&::-webkit-color-swatch]:border-0 [&::-webkit-color-swatch-wrapper]:p-0"
    />
  </label>
);
