/*
 * Picks the two colours that stand for a coat in its swatch. The parts are chosen for the species
 * as a whole, not coat by coat, so its swatches can be compared; each part's colour is then looked
 * up in the coat, in the palette and last in a fixed default.
 */
import { ownEntry } from "./looks";
import type { PetPack } from "./records";

/** Nearly the same in every coat. */
const DULL_PARTS = ["ink", "eye", "glint", "mouth", "teeth"];

type Paint = Pick<PetPack, "palette" | "coats" | "swatch">;

/** The two parts by whose colours one tells the species' coats apart. */
export function petSwatchKeys({ swatch, palette, coats }: Paint): [fur: string, tip: string] {
  if (swatch?.length === 2) return swatch as [string, string];
  const usesOf = (part: string) =>
    Object.values(coats).filter(({ colors }) => Object.hasOwn(colors, part)).length;
  // Parts that more coats recolour come first; equal counts keep the palette's order, since the
  // sort is stable.
  const ranked = Object.keys(palette)
    .filter((part) => !DULL_PARTS.includes(part))
    .map((part) => ({ part, uses: usesOf(part) }))
    .sort((a, b) => b.uses - a.uses);
  const fur = ["fur", "skin"].find((part) => Object.hasOwn(palette, part)) ?? ranked[0]?.part ?? "fur";
  const tip = Object.hasOwn(palette, "tip")
    ? "tip"
    : ranked.find(({ part, uses }) => part !== fur && uses > 0)?.part;
  return [fur, tip ?? "tip"];
}

/** The colours of a coat's swatch. */
export function petSwatchColors(pack: Paint, coat: string): { fur: string; tip: string } {
  const [fur, tip] = petSwatchKeys(pack);
  const colors = ownEntry(pack.coats, coat)?.colors;
  const colourOf = (part: string) => ownEntry(colors, part) ?? ownEntry(pack.palette, part);
  return { fur: colourOf(fur) ?? "#FFFFFF", tip: colourOf(tip) ?? "#1E1E1E" };
}
