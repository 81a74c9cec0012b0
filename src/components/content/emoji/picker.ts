import type { EMOJI_CODES } from "./data/codes";

/** Code, then name and search words in Russian, English and Korean; all in lower case. */
export type NotoPickerRow = readonly [code: string, ru: string, en: string, ko: string];

export interface NotoPickerGroup {
  group: (typeof EMOJI_CODES)[number][0];
  items: readonly NotoPickerRow[];
}

/** The table for choosing and searching emoji. It is large: fetched when somebody first wants to choose. */
export const loadNotoPicker = async (): Promise<readonly NotoPickerGroup[]> =>
  (await import("./picker-table")).NOTO_PICKER;
