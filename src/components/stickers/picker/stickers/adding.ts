import { isAnimatedMedia } from "@/components/kit";
import { translate } from "@/platform/i18n";
import { runBusy } from "@/platform/log";
import { createStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { tellPacksChanged } from "@/stores/stickers";
import type { Busy } from "./busy";
import type { PackShelf } from "./shelf";

/** What is asked about the next file. */
interface AddingStep {
  ask: "crop" | "keyword";
  file: File;
  /** Files after this one. */
  waiting: number;
}

/** Puts files into a pack, one after another; each is cut and given a keyword first. */
export class AddingStickers {
  readonly step = createStore<AddingStep | null>(null);
  #waiting: File[] = [];
  /** The pack that was open at the start: the files go there, whatever is opened meanwhile. */
  #packId = "";
  #order = 0;
  #added = 0;

  constructor(
    private readonly shelf: PackShelf,
    private readonly busy: Busy,
  ) {}

  start(files: readonly File[]): void {
    const { selected, stickers } = this.shelf.view.get();
    if (files.length === 0 || selected === null || this.step.get() || this.busy.isBusy.get()) return;
    this.#waiting = [...files];
    this.#packId = selected;
    this.#order = stickers?.length ?? 0;
    this.#added = 0;
    this.#next();
  }

  /** What was cut out of the file. */
  crop = (file: File): void => this.step.set((held) => held && { ...held, ask: "keyword", file });

  /** Leaves this file out. */
  drop = (): void => this.#next();

  add = async (keyword: string): Promise<void> => {
    const file = this.step.get()?.file;
    if (!file) return;
    this.step.set(null);
    await this.busy.run(async () => {
      await runBusy("upload", async () => {
        const { file_url, file_name } = await api.uploadSticker(file);
        await api.createSticker(this.#packId, file_url, file_name, this.#order + this.#added, keyword);
      });
      this.#added += 1;
    }, "Стикер не загрузился");
    this.#next();
  };

  /** For when the panel closes: drops the waiting files; an upload that has begun goes on. */
  abandon = (): void => {
    this.#waiting = [];
    if (this.step.get()) this.#next();
  };

  #next(): void {
    const file = this.#waiting.shift();
    const ask = file && isAnimatedMedia(file) ? "keyword" : "crop";
    this.step.set(file ? { ask, file, waiting: this.#waiting.length } : null);
    if (file || this.#added === 0) return;
    toast.success(translate("Добавлено: {n}", { n: this.#added }));
    void this.shelf.loadStickers(this.#packId);
    tellPacksChanged(); // the panel may have been closed and opened again meanwhile
  }
}
