import { createStore, type Store } from "@/platform/store";
import { api } from "@/server/api";
import type { Sticker, StickerPack } from "@/server/api/records";
import { getMyPacks, packChanges, RECENT, rememberPack, stickerPickerCache } from "@/stores/stickers";

interface ShelfView {
  /** null before the first answer. */
  packs: readonly StickerPack[] | null;
  /** A pack's id, or RECENT. */
  selected: string | null;
  /** What is in it, null while nobody knows. One value with the selection: no pack is seen with another's stickers. */
  stickers: readonly Sticker[] | null;
  /** Whether the last request for each of them failed. */
  havePacksFailed: boolean;
  haveStickersFailed: boolean;
}

/** The wanted pack, or the first one if it no longer exists. Without a list, every pack is taken to exist. */
export function resolveRememberedPack(
  packs: readonly StickerPack[] | null,
  wanted: string | null,
): string | null {
  if (!packs || wanted === RECENT || packs.some(({ id }) => id === wanted)) return wanted;
  return packs[0]?.id ?? null;
}

const knownStickers = (id: string | null): readonly Sticker[] | null =>
  (id !== null && stickerPickerCache.stickers.get(id)) || null;

/** The user's sticker packs as the panel shows them: what was there the last time, then what the server says. */
export class PackShelf {
  readonly view: Store<ShelfView>;
  #listRequest = 0;
  /** By pack, raised by each request and change: an answer counts only if neither has come since it was asked for. */
  readonly #versions = new Map<string, number>();

  constructor() {
    const { packs, lastPackId } = stickerPickerCache;
    const selected = resolveRememberedPack(packs, lastPackId);
    this.view = createStore<ShelfView>({
      packs,
      selected,
      stickers: knownStickers(selected),
      havePacksFailed: false,
      haveStickersFailed: false,
    });
  }

  open(): void {
    const { selected } = this.view.get();
    // a sticker that was sent since is among the recent ones
    const stickers = knownStickers(selected);
    if (stickers) this.view.set((held) => ({ ...held, stickers }));
    if (selected !== null) void this.loadStickers(selected);
    void this.reloadPackList();
  }

  /** Loads what couldn't be had before; fails if it still can't. */
  loadMissing = async (): Promise<void> => {
    const { selected, havePacksFailed, haveStickersFailed } = this.view.get();
    await Promise.all([
      havePacksFailed && this.#fetchPackList(),
      haveStickersFailed && selected !== null && this.#fetchStickers(selected),
    ]);
  };

  /** Loads the list anew; `wanted` is selected when it is there. */
  reloadPackList = (wanted?: string): Promise<void> => this.#fetchPackList(wanted).catch(() => {});

  async #fetchPackList(wanted?: string): Promise<void> {
    this.#listRequest += 1;
    const request = this.#listRequest;
    const changes = packChanges.get();
    try {
      const packs = (await getMyPacks()).filter(({ kind }) => kind !== "emoji");
      // out of date. Stored, it would also make the next panel open on the wrong pack.
      if (request !== this.#listRequest || changes !== packChanges.get()) return;
      stickerPickerCache.packs = packs;
      this.view.set((held) => ({ ...held, packs, havePacksFailed: false }));
      this.select(resolveRememberedPack(packs, wanted ?? this.view.get().selected));
    } catch (error) {
      // what is shown is still the best that is known
      if (request === this.#listRequest) this.view.set((held) => ({ ...held, havePacksFailed: true }));
      throw error;
    }
  }

  select = (selected: string | null): void => {
    if (selected === this.view.get().selected) return;
    this.view.set((held) => ({
      ...held,
      selected,
      stickers: knownStickers(selected),
      haveStickersFailed: false,
    }));
    if (selected === null) return;
    rememberPack(selected);
    void this.loadStickers(selected);
  };

  loadStickers = (id: string): Promise<void> => this.#fetchStickers(id).catch(() => {});

  async #fetchStickers(id: string): Promise<void> {
    const version = this.#raiseVersion(id);
    try {
      const stickers = await (id === RECENT ? api.getRecentStickers() : api.getStickers(id));
      if (version === this.#versions.get(id)) this.#keep(id, stickers);
    } catch (error) {
      if (version !== this.#versions.get(id)) return;
      this.view.set((held) => (held.selected === id ? { ...held, haveStickersFailed: true } : held));
      throw error;
    }
  }

  /** A change that the server has taken. */
  changeStickers(id: string, change: (stickers: readonly Sticker[]) => readonly Sticker[]): void {
    this.#raiseVersion(id);
    this.#keep(id, change(knownStickers(id) ?? []));
  }

  changePack(id: string, fields: Partial<StickerPack>): void {
    const packs =
      this.view.get().packs?.map((pack) => (pack.id === id ? { ...pack, ...fields } : pack)) ?? null;
    stickerPickerCache.packs = packs;
    this.view.set((held) => ({ ...held, packs }));
  }

  /** It is gone on the server. */
  dropPack(id: string): void {
    const packs = this.view.get().packs?.filter((pack) => pack.id !== id) ?? null;
    this.view.set((held) => ({ ...held, packs }));
    this.select(resolveRememberedPack(packs, this.view.get().selected));
    void this.reloadPackList();
  }

  #raiseVersion(id: string): number {
    const version = (this.#versions.get(id) ?? 0) + 1;
    this.#versions.set(id, version);
    return version;
  }

  #keep(id: string, stickers: readonly Sticker[]): void {
    stickerPickerCache.stickers.set(id, stickers);
    this.view.set((held) => (held.selected === id ? { ...held, stickers, haveStickersFailed: false } : held));
  }
}
