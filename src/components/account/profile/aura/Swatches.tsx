/*
 * Draws the palette as a row of toggle buttons, followed by a last circle that opens the system's
 * colour chooser. It holds no state: the chosen colour comes in as a prop, and both ways of
 * choosing report through the same callback.
 */
import { Check, Plus } from "lucide-react";
import { classes } from "@/components/kit";
import { AURA_PALETTE } from "@/components/people/aura";
import { useT } from "@/platform/i18n";
import { DEFAULT_AURA_COLOR } from "@/stores/profile";

const SWATCH =
  "press touch-area relative grid aspect-square w-full max-w-12 place-items-center rounded-pill border border-ink/15";
const CHOSEN = "ring-2 ring-primary ring-offset-3 ring-offset-card";
/** The system's chooser has to begin somewhere. */
const FIRST_CUSTOM = "#ff6a00";

interface SwatchesProps {
  /** Lower-case; empty for the default one. */
  color: string;
  /**
   * May be called many times in a row, as React reports each step while the system's chooser is
   * being dragged.
   */
  onChoose: (color: string) => void;
}

/** The palette, and any other colour. */
export function Swatches({ color, onChoose }: SwatchesProps) {
  const t = useT();
  // The comparison is exact, so a palette colour in capitals would be taken for a custom one. An
  // empty colour is never custom: it is shown as the default, and the palette button of that
  // colour, if there is one, is ticked.
  const isCustom = color !== "" && !AURA_PALETTE.some((offered) => offered === color);
  const shown = color || DEFAULT_AURA_COLOR;
  return (
    <div className="grid grid-cols-7 justify-items-center gap-[12px]">
      {AURA_PALETTE.map((offered) => (
        <button
          key={offered}
          type="button"
          aria-label={t("Цвет {color}", { color: offered })}
          aria-pressed={offered === shown}
          onClick={() => onChoose(offered)}
          className={classes(SWATCH, offered === shown && CHOSEN)}
          style={{ background: offered }}
        >
          {offered === shown && (
            <Check size={18} className={offered === "#ffffff" ? "text-black" : "text-white"} />
          )}
        </button>
      ))}
      <label
        className={classes(SWATCH, "cursor-pointer has-focus-visible:outline-2", isCustom && CHOSEN)}
        style={isCustom ? { background: color } : undefined}
      >
        {isCustom ? <Check size={18} className="text-white" /> : <Plus size={18} />}
        <input
          type="color"
          aria-label={t("Свой цвет")}
          value={isCustom ? color : FIRST_CUSTOM}
          onChange={(event) => onChoose(event.target.value)}
          className="absolute inset-0 size-full cursor-pointer opacity-0"
        />
      </label>
    </div>
  );
}
