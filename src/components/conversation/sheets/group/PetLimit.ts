import { createStore, type Readable } from "@/platform/store";

export const FEWEST_PETS = 0;
export const MAX_GROUP_PET_LIMIT = 10;

/**
 * A number that changes with every press and is saved behind it, one request at a time. What the server refuses goes
 * back to what it confirmed last.
 */
export class PetLimit {
  readonly #shown = createStore(0);
  #confirmed: number;
  #isSaving = false;

  constructor(
    confirmed: number,
    private readonly save: (limit: number) => Promise<unknown>,
    private readonly onFailure: (error: unknown) => void,
  ) {
    this.#confirmed = confirmed;
    this.#shown.set(confirmed);
  }

  get shown(): Readable<number> {
    return this.#shown;
  }

  change(by: number): void {
    this.#shown.set((limit) => Math.min(MAX_GROUP_PET_LIMIT, Math.max(FEWEST_PETS, limit + by)));
    void this.#settle();
  }

  /** Takes over a change from elsewhere. */
  accept(limit: number): void {
    if (this.#isSaving) return;
    this.#confirmed = limit;
    this.#shown.set(limit);
  }

  async #settle(): Promise<void> {
    if (this.#isSaving) return;
    this.#isSaving = true;
    try {
      while (this.#shown.get() !== this.#confirmed) {
        const limit = this.#shown.get();
        await this.save(limit);
        this.#confirmed = limit;
      }
    } catch (error) {
      this.#shown.set(this.#confirmed);
      this.onFailure(error);
    } finally {
      this.#isSaving = false;
    }
  }
}
