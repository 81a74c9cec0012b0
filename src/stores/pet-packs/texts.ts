import { translate } from "@/platform/i18n";
import type { Language } from "@/platform/languages";
import type { Pet, PetSex } from "@/server/api/records";
import { ownEntry } from "./looks";
import type { LocalText, PetPack } from "./records";

/** The form of a text that fits the pet; an unknown sex counts as male. */
export const bySex = (sex: PetSex | "" | undefined, male: string, female: string): string =>
  sex === "f" ? female : male;

export const localText = <Text>(text: LocalText<Text> | undefined, language: Language): Text | undefined =>
  text?.[language] || text?.ru;

/** One of the pack's own texts, with its placeholders. */
export function petText(
  pack: Pick<PetPack, "texts"> | null,
  key: string,
  language: Language,
  sex: PetSex | "",
  fallback: string,
): string {
  const text = localText(ownEntry(pack?.texts, key), language);
  if (!text) return fallback;
  return typeof text === "string" ? text : (text[sex || "m"] ?? text.m ?? fallback);
}

type Names = Pick<PetPack, "defaultName" | "defaultNameBySex">;

/** What pets of a species are called until they have a name. */
export const petDefaultName = (
  pack: Names | null,
  sex: PetSex | "",
  language: Language,
): string | undefined =>
  (sex === "f" && localText(pack?.defaultNameBySex?.f, language)) || localText(pack?.defaultName, language);

export const petDisplayName = (
  { name, sex }: Pick<Pet, "name" | "sex">,
  pack: Names | null,
  language: Language = "ru",
): string => name || petDefaultName(pack, sex, language) || translate("Питомец");
