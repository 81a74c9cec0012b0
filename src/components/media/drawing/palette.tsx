import { Eraser } from "lucide-react";
import { classes } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { COLORS, type StrokeColor } from "./strokes";

interface SwatchesProps {
  /** None while the eraser is on. */
  chosen: StrokeColor | null;
  onChoose: (color: StrokeColor) => void;
  /** How the chosen one stands out. */
  chosenClassName: string;
}

export function Swatches({ chosen, onChoose, chosenClassName }: SwatchesProps) {
  return COLORS.map((color) => (
    <button
      key={color}
      type="button"
      aria-label={color}
      aria-pressed={color === chosen}
      onClick={() => onChoose(color)}
      style={{ backgroundColor: color }}
      className={classes(
        "touch-area size-7 shrink-0 rounded-pill border border-[rgb(128_128_128/50%)] transition-transform",
        color === chosen && chosenClassName,
      )}
    />
  ));
}

interface BrushSizesProps<Size extends number> {
  sizes: readonly Size[];
  chosen: Size;
  onChoose: (size: Size) => void;
  /** Diameter of the dot that stands for a size. */
  dotOf: (size: Size) => number;
  className: string;
  chosenClassName: string;
}

export function BrushSizes<Size extends number>(props: BrushSizesProps<Size>) {
  const t = useT();
  return props.sizes.map((size) => {
    const side = props.dotOf(size);
    return (
      <button
        key={size}
        type="button"
        aria-label={t("Толщина {n}", { n: size })}
        aria-pressed={size === props.chosen}
        onClick={() => props.onChoose(size)}
        className={classes(
          "press grid size-10 shrink-0 place-items-center rounded-pill",
          props.className,
          size === props.chosen && props.chosenClassName,
        )}
      >
        <span className="rounded-pill bg-current" style={{ width: side, height: side }} />
      </button>
    );
  });
}

export function EraserButton(props: {
  isOn: boolean;
  onToggle: () => void;
  className: string;
  onClassName: string;
}) {
  const t = useT();
  return (
    <button
      type="button"
      aria-label={t("Ластик")}
      title={t("Ластик")}
      aria-pressed={props.isOn}
      onClick={props.onToggle}
      className={classes(
        "press grid size-10 shrink-0 place-items-center rounded-pill",
        props.className,
        props.isOn && props.onClassName,
      )}
    >
      <Eraser size={20} />
    </button>
  );
}
