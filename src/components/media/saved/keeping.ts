import { translate } from "@/platform/i18n";
import { createStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import type { SavedImage } from "@/server/api/records";

/** The pictures of one open gallery; null while they load. */
export class KeptPictures {
  readonly items = createStore<readonly SavedImage[] | null>(null);

  constructor(
    private readonly profileId: string,
    private readonly isOwn: boolean,
  ) {}

  /** Loads the pictures, unless the gallery is closed meanwhile; after a failure the list is empty. */
  async load(request: AbortSignal): Promise<void> {
    const items = await api.listSavedImages(this.profileId).then(
      (reply) => reply.items,
      (error: Error) => {
        if (!request.aborted) toast.error(error.message);
        return [];
      },
    );
    if (!request.aborted) this.items.set(items);
  }

  #patch(id: string, fields: Partial<SavedImage>): void {
    this.items.set((items) => items?.map((item) => (item.id === id ? { ...item, ...fields } : item)) ?? null);
  }

  /** Shows it at once; two quick taps must not raise it twice. */
  async raiseVibe(id: string): Promise<void> {
    const item = this.items.get()?.find((known) => known.id === id);
    if (this.isOwn || !item || item.vibed) return;
    this.#patch(id, { vibed: true, vibes: (item.vibes ?? 0) + 1 });
    try {
      const { vibed, vibes } = await api.raiseSavedVibe(id);
      this.#patch(id, { vibed, vibes });
    } catch (error) {
      const { state, status, message } = error instanceof Error ? (error as ApiError) : new ApiError("");
      const { vibed = false, vibes = item.vibes } = (state ?? {}) as Partial<SavedImage>;
      this.#patch(id, { vibed, vibes });
      if (status !== 409) toast.error(message || translate("Не получилось"));
    }
  }

  /** Gives how many are left; null when it failed. */
  async remove(id: string): Promise<number | null> {
    try {
      await api.deleteSavedImage(id);
    } catch (error) {
      toastFailure(error, "Не удалось удалить");
      return null;
    }
    const left = (this.items.get() ?? []).filter((item) => item.id !== id);
    this.items.set(left);
    toast.success(translate("Удалено из сохранёнок"));
    return left.length;
  }
}
