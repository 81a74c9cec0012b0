import { readStoredJson, writeStored } from "@/platform/storage";
import type { Pet } from "@/server/api/records";

/** Pets by owner, null for people without one: a profile shows its pet before the server has answered. */
const known = new Map<string, Pet | null>();

const keyOf = (profileId: string): string => `velk:pet:${profileId}`;

const isPet = (value: unknown): value is Pet =>
  typeof value === "object" && value !== null && "id" in value && "species" in value;

/** Undefined when nothing is known. With `persist` also what an earlier run knew: for the user's own pet. */
export function readPetCache(profileId: string, persist = false): Pet | null | undefined {
  if (known.has(profileId) || !persist) return known.get(profileId);
  const stored = readStoredJson(keyOf(profileId));
  if (stored !== null && !isPet(stored)) return undefined;
  known.set(profileId, stored);
  return stored;
}

export function writePetCache(profileId: string, pet: Pet | null, persist = false): void {
  known.set(profileId, pet);
  if (persist) writeStored(keyOf(profileId), JSON.stringify(pet), "account");
}
