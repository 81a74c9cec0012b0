import { api } from "@/server/api";
import type { Pet, PetChanges, PetSpecies } from "@/server/api/records";
import { readPetCache, setMyPet, writePetCache } from "@/stores/pets";

/** The user's pet is known everywhere at once, also after a restart. */
function keepMyPet(userId: string, pet: Pet): void {
  setMyPet(pet);
  writePetCache(userId, pet, true);
}

/** How the new pet shall look. */
export type Wish = Required<Pick<PetChanges, "sex" | "color">> & { species: PetSpecies };

/**
 * Adopts a pet, or changes the one that there is. `own` is the server's answer, undefined before it has come: then the
 * server is asked first, so that nobody gets a second pet.
 */
export async function adopt(userId: string, own: Pet | null | undefined, wish: Wish): Promise<Pet> {
  const held = own ?? readPetCache(userId);
  const known = held || (own === undefined && (await api.getPetOf(userId)));
  // stored at once: if the next request fails, another try finds this pet
  if (!known) keepMyPet(userId, await api.grantPet(userId, wish.species));
  const pet = await api.updateMyPet({ ...wish, accessories: null });
  keepMyPet(userId, pet);
  return pet;
}
