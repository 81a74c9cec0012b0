import { api } from "@/server/api";
import type { Pet, PetChanges, PetSpecies } from "@/server/api/records";
import { readPetCache, setMyPet, writePetCache } from "@/stores/pets";

/** The user's pet is known everywhere at once, also after a restart. */
export function keepMyPet(userId: string, pet: Pet): void {
  setMyPet(pet);
  writePetCache(userId, pet, true);
}

/** How the new pet shall look. */
export type Wish = Required<Pick<PetChanges, "sex" | "color">> & { species: PetSpecies };

/**
 * Takes a pet home, or makes another one of it. `own` is what the server has told, undefined when it hasn't yet: only
 * who surely has none gets a new one.
 */
export async function adopt(userId: string, own: Pet | null | undefined, wish: Wish): Promise<Pet> {
  const held = own ?? readPetCache(userId);
  const known = held || (own === undefined && (await api.getPetOf(userId)));
  // kept at once: should the next step fail, another try begins with it
  if (!known) keepMyPet(userId, await api.grantPet(userId, wish.species));
  const pet = await api.updateMyPet({ ...wish, accessories: null });
  keepMyPet(userId, pet);
  return pet;
}
