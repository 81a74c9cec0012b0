import type { CustomEmojiRange } from "@/platform/markup";
import { createStore } from "@/platform/store";
import { lastWord, loadStickerIndex, type StickerIndexEntry, searchStickers } from "@/stores/stickers";

const LEAST_LETTERS = 2;
const NONE: readonly StickerIndexEntry[] = [];

/** Offers stickers for the word just typed. */
export class StickerMacros {
  readonly stickerMacros = createStore(NONE);
  #word = "";

  async updateStickerMacros(text: string, ranges: readonly CustomEmojiRange[]): Promise<void> {
    const word = lastWord(text);
    // the word is a custom emoji already: no sticker is offered in its place
    const isCustom = ranges.some(
      ({ offset, length }) => length === word.length && offset + length === text.length,
    );
    this.#word = isCustom ? "" : word;
    if (this.#word.length < LEAST_LETTERS) {
      this.clear();
      return;
    }
    const index = await loadStickerIndex();
    if (this.#word === word)
      this.stickerMacros.set(keepEqual(this.stickerMacros.get(), searchStickers(index, word)));
  }

  clear(): void {
    this.stickerMacros.set(NONE);
  }
}

/** The held list when the new one is equal: the stickers aren't drawn anew under a finger. */
const keepEqual = (held: readonly StickerIndexEntry[], next: readonly StickerIndexEntry[]) =>
  held.length === next.length && held.every(({ id }, at) => id === next[at]?.id) ? held : next;

/** The text without the word that asked for a sticker, and the blanks before it. */
export const withoutMacro = (text: string): string =>
  text.slice(0, text.length - lastWord(text).length).trimEnd();
