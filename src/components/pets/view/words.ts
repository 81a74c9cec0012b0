/*
 * Names a pet in the current language and tells by toast that it was fed or stroked. Packs are
 * taken as loaded at the time of the call; nothing here waits for one.
 */
import { currentLanguage, translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { Pet } from "@/server/api/records";
import { bySex, getLoadedPetPack, petDisplayName, petText } from "@/stores/pet-packs";

export const nameOfPet = (pet: Pick<Pet, "name" | "sex" | "species">): string =>
  petDisplayName(pet, getLoadedPetPack(pet.species), currentLanguage());

/**
 * `gain` is put right after a plus sign: 5 reads as "+5".
 */
export function tellFed(pet: Pet, gain: number): void {
  const text = bySex(pet.sex, "{name} накормлен — +{n} к вайбу", "{name} накормлена — +{n} к вайбу");
  toast.success(translate(text, { name: nameOfPet(pet), n: gain }));
}

/** After a tap on the pet itself its species has words of its own. */
export function tellStroked(pet: Pet): void {
  const pack = getLoadedPetPack(pet.species);
  const text = petText(pack, "tap", currentLanguage(), pet.sex, "{name} мурчит — +1 к вайбу");
  toast.success(translate(text, { name: nameOfPet(pet) }));
}
