/*
 * Provides the buttons for colour, thickness and eraser that a drawing toolbar is put together
 * from. They hold no state: the brush passed in says what is selected, and a press calls its
 * setters. The colours and sizes come back as bare lists of buttons, so spacing and wrapping are
 * up to the parent, as are the class names for the selected look.
 */
import { Eraser } from "lucide-react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { COLORS } from "./strokes";
import type { Brush } from "./useBrush";

interface SwatchesProps {
  /**
   * Asks for the colour part alone, so a brush with any set of sizes fits.
   */
  brush: Pick<Brush<number>, "color" | "setColor">;
  /** How the chosen one stands out. */
  chosenClassName: string;
}

/** In pixels, like the other tools here: they hold no text, and all have to fit beside each other. */
export function Swatches({ brush, chosenClassName }: SwatchesProps) {
  // The colour value is key, label and background in one, so COLORS must not contain duplicates.
  return COLORS.map((color) => (
    <button
      key={color}
      type="button"
      aria-label={color}
      aria-pressed={color === brush.color}
      onClick={() => brush.setColor(color)}
      style={{ backgroundColor: color }}
      className={classes(
        "touch-area size-[28px] shrink-0 rounded-pill border border-[rgb(128_128_128/50%)] transition-transform",
        color === brush.color && chosenClassName,
      )}
    />
  ));
}

/**
 * One type parameter ties the brush to the list, so a size the brush doesn't accept can't be
 * offered.
 */
interface BrushSizesProps<Size extends number> {
  brush: Brush<Size>;
  sizes: readonly Size[];
  /** Diameter of the dot that stands for a size. */
  dotOf: (size: Size) => number;
  className: string;
  chosenClassName: string;
}

export function BrushSizes<Size extends number>({ brush, ...props }: BrushSizesProps<Size>) {
  const t = useT();
  return props.sizes.map((size) => {
    // The dot needn't match the stroke: the caller maps size to diameter and has to keep it within
    // the 40 pixel button.
    const side = props.dotOf(size);
    return (
      <button
        key={size}
        type="button"
        aria-label={t("Толщина {n}", { n: size })}
        aria-pressed={size === brush.size}
        onClick={() => brush.setSize(size)}
        className={classes(
          "press grid size-[40px] shrink-0 place-items-center rounded-pill",
          props.className,
          size === brush.size && props.chosenClassName,
        )}
      >
        <span className="rounded-pill bg-current" style={{ width: side, height: side }} />
      </button>
    );
  });
}

interface EraserButtonProps {
  /**
   * The thickness plays no part here, so the brush's size type doesn't matter.
   */
  brush: Pick<Brush<number>, "isErasing" | "toggleEraser">;
  className: string;
  onClassName: string;
}

export function EraserButton({ brush, ...props }: EraserButtonProps) {
  const t = useT();
  return (
    <button
      type="button"
      aria-label={t("Ластик")}
      title={t("Ластик")}
      aria-pressed={brush.isErasing}
      onClick={brush.toggleEraser}
      className={classes(
        "press grid size-[40px] shrink-0 place-items-center rounded-pill",
        props.className,
        brush.isErasing && props.onClassName,
      )}
    >
      <Eraser size={20} />
    </button>
  );
}
