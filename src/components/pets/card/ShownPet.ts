import { createStore, type Readable } from "@/platform/store";
import { inTurn } from "@/platform/turns";
import { api } from "@/server/api";
import type { Pet, PetCareAction, PetCareResult, PetChanges } from "@/server/api/records";
import { ApiError } from "@/server/http";
import { readPetCache, removePet, upsertPet, writePetCache } from "@/stores/pets";
import { patchOwnProfile } from "@/stores/profile";

const isPet = (value: unknown): value is Pet =>
  typeof value === "object" && value !== null && "id" in value && "species" in value;

/**
 * The pet on a card: the server's record, with the changes that are still being sent on top. So a late reply doesn't
 * undo a newer tap, and a refusal undoes only its own change.
 */
export class ShownPet {
  readonly #shown = createStore<Pet | null | undefined>(undefined);
  #agreed: Pet | null | undefined;
  #underWay: PetChanges[] = [];
  #isCaring = createStore(false);

  constructor(
    private readonly profileId: string,
    private readonly isOwn: boolean,
  ) {
    this.#agreed = readPetCache(profileId, isOwn);
    this.#publish();
  }

  /** Null when the person has no pet, undefined while that isn't known. */
  get shown(): Readable<Pet | null | undefined> {
    return this.#shown;
  }

  get isCaring(): Readable<boolean> {
    return this.#isCaring;
  }

  async load(): Promise<void> {
    const before = this.#agreed;
    try {
      const pet = await api.getPetOf(this.profileId);
      // a change made since the request is newer than this answer
      if (this.#agreed === before && this.#underWay.length === 0) this.#accept(pet);
    } catch {
      // what is known stays: a lost request is no sign that there is no pet
    }
  }

  /** Changes the own pet, shown at once. When the server refuses, takes only this change back and throws. */
  async restyle(changes: PetChanges): Promise<Pet> {
    this.#underWay = [...this.#underWay, changes];
    this.#publish();
    try {
      return await this.save(changes);
    } finally {
      this.#underWay = this.#underWay.filter((one) => one !== changes);
      this.#publish();
    }
  }

  /** Changes the own pet, shown when the server has agreed. */
  save(changes: PetChanges): Promise<Pet> {
    return inTurn("own-pet", async () => {
      const pet = await api.updateMyPet(changes);
      this.#accept(pet);
      upsertPet(pet);
      return pet;
    });
  }

  async delete(): Promise<void> {
    const id = this.#agreed?.id;
    await inTurn("own-pet", () => api.deleteMyPet());
    if (id) removePet(id);
    this.#accept(null);
  }

  /** One care at a time: null when another one runs or it isn't time yet. */
  async care(action: PetCareAction): Promise<PetCareResult | null> {
    const pet = this.#shown.get();
    if (!pet?.can_care || this.#isCaring.get()) return null;
    this.#isCaring.set(true);
    try {
      const result = await api.carePet(pet.id, action);
      this.#accept(result.pet);
      upsertPet(result.pet);
      patchOwnProfile({ vibe: result.vibe });
      return result;
    } catch (error) {
      if (error instanceof ApiError && isPet(error.pet)) this.#accept(error.pet);
      throw error;
    } finally {
      this.#isCaring.set(false);
    }
  }

  #accept(pet: Pet | null): void {
    this.#agreed = pet;
    writePetCache(this.profileId, pet, this.isOwn);
    this.#publish();
  }

  #publish(): void {
    const pet = this.#agreed;
    this.#shown.set(pet && this.#underWay.length > 0 ? Object.assign({}, pet, ...this.#underWay) : pet);
  }
}
