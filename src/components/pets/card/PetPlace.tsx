import { readPetCache } from "@/stores/pets";
import type { PetCardProps } from "./PetCard";

/** Keeps the room of the own pet's card: the settings below it must not move under a finger. */
export function PetPlace({ profileId, own }: Pick<PetCardProps, "profileId" | "own">) {
  if (!own) return null;
  return <div className="plate" style={{ height: readPetCache(profileId, true) === null ? 208 : 760 }} />;
}
