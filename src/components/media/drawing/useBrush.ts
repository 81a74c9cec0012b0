import { useState } from "react";
import type { StrokeColor } from "./strokes";

/** What the next stroke will look like. */
export function useBrush<Size extends number>(usualSize: Size) {
  const [color, setColor] = useState<StrokeColor>("#ff3b30");
  const [size, setSize] = useState(usualSize);
  const [isErasing, setErasing] = useState(false);
  return {
    size,
    setSize,
    isErasing,
    toggleEraser: () => setErasing(!isErasing),
    /** None while the eraser is on. */
    color: isErasing ? null : color,
    /** Also puts the eraser away: a picked colour is meant for painting. */
    setColor: (chosen: StrokeColor) => {
      setColor(chosen);
      setErasing(false);
    },
    look: { color, width: size, erase: isErasing },
  };
}

export type Brush<Size extends number> = ReturnType<typeof useBrush<Size>>;
