import { tellFed, tellStroked } from "@/components/pets/view";
import { readStored, writeStored } from "@/platform/storage";
import { api } from "@/server/api";
import type { Pet, PetCareAction } from "@/server/api/records";
import { ApiError } from "@/server/http";
import { upsertPet } from "@/stores/pets";
import { patchOwnProfile } from "@/stores/profile";

const DAY_MS = 24 * 3_600_000;
const PAUSE_MS = 3000;

const keyOf = (petId: string): string => `velk:pet-cared:${petId}`;

const noteNextCare = (petId: string, at: number): void => {
  if (Number.isFinite(at)) writeStored(keyOf(petId), String(at), "account");
};

/** When each pet was last cared for from here, ms since the epoch. */
const asked = new Map<string, number>();

/** Cares for a pet in a chat, once a day. A tap that comes too early only pleases the pet: nothing is said. */
export async function careInChat(pet: Pet, action: PetCareAction): Promise<void> {
  const now = Date.now();
  if (now < Number(readStored(keyOf(pet.id)) ?? 0) || now - (asked.get(pet.id) ?? 0) < PAUSE_MS) return;
  asked.set(pet.id, now);
  try {
    const { pet: cared, vibe, vibe_gain } = await api.carePet(pet.id, action);
    upsertPet(cared);
    patchOwnProfile({ vibe });
    noteNextCare(pet.id, now + DAY_MS);
    if (action === "feed") tellFed(cared, vibe_gain);
    else tellStroked(cared);
  } catch (error) {
    if (error instanceof ApiError && error.nextCareAt)
      noteNextCare(pet.id, Date.parse(String(error.nextCareAt)));
  }
}
