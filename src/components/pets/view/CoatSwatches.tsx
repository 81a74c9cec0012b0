/*
 * Draws a round button for each coat of the pack, filled with its fur colour and marked with a dot
 * of its tip colour, or with a tick when chosen. It keeps no choice itself: `value` comes from the
 * caller, and `onPick` reports the key of the tapped coat.
 */
import { Check } from "lucide-react";
import { currentLanguage } from "@/platform/i18n";
import { localText, type PetPack, petSwatchColors } from "@/stores/pet-packs";

interface CoatSwatchesProps {
  pack: PetPack;
  value: string;
  onPick: (coat: string) => void;
}

/** The coats of a species, each as a spot of its colours. */
export const CoatSwatches = ({ pack, value, onPick }: CoatSwatchesProps) => (
  // in rows of the same length: a single one left over would look forgotten
  <div className="-mx-0.5 -my-1 text-balance">
    {Object.entries(pack.coats).map(([coat, { name }]) => {
      const { fur, tip } = petSwatchColors(pack, coat);
      // The button has no text, so this is both its tooltip and its accessible name. A coat
      // without a name falls back to its key.
      const label = localText(name, currentLanguage()) ?? coat;
      // A value that is no key of the pack leaves every swatch without a tick.
      const isChosen = coat === value;
      return (
        <button
          key={coat}
          type="button"
          title={label}
          aria-label={label}
          aria-pressed={isChosen}
          onClick={() => onPick(coat)}
          className="press touch-area m-0.5 my-1 inline-grid size-9 place-items-center align-top rounded-pill shadow-[inset_0_0_0_1.5px_rgb(0_0_0/14%)]"
          style={{ background: fur }}
        >
          {isChosen ? (
            <span className="grid size-5 place-items-center rounded-pill bg-[#26313a] text-white">
              <Check size={13} strokeWidth={3} />
            </span>
          ) : (
            <span className="size-2.5 rounded-pill" style={{ background: tip }} />
          )}
        </button>
      );
    })}
  </div>
);
