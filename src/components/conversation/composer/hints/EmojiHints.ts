import type { CustomEmojiRange } from "@/platform/markup";
import { createStore } from "@/platform/store";
import {
  type CustomEmojiEntry,
  customEmojiFor,
  loadCustomEmojiIndex,
  trailingEmoji,
} from "@/stores/stickers";

/** Custom emoji that may stand for the standard one before the caret. */
interface EmojiHint {
  offset: number;
  length: number;
  entries: readonly CustomEmojiEntry[];
}

/** Offers the user's own emoji for the one just typed. */
export class EmojiHints {
  readonly emojiSuggestions = createStore<EmojiHint | null>(null);
  /** The emoji last looked up and its place: an answer for an earlier one is dropped. */
  #place = "";

  async updateEmojiSuggestions(
    text: string,
    caret: number,
    ranges: readonly CustomEmojiRange[],
  ): Promise<void> {
    const emoji = trailingEmoji(text.slice(0, caret)) ?? "";
    const { length } = emoji;
    const offset = caret - length;
    const place = emoji && `${offset}:${emoji}`;
    if (place === this.#place) return;
    this.#place = place;
    this.emojiSuggestions.set(null);
    const isPlaced = ranges.some((range) => range.offset === offset && range.length === length);
    if (!emoji || isPlaced) return;
    const entries = customEmojiFor(await loadCustomEmojiIndex(), emoji);
    if (this.#place === place && entries.length > 0) this.emojiSuggestions.set({ offset, length, entries });
  }

  /** After a choice, or when the text has changed. */
  clear(): void {
    this.emojiSuggestions.set(null);
  }
}
