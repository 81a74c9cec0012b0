import { loadNotoPicker, type NotoPickerGroup } from "@/components/content/emoji";
import type { Language } from "@/platform/i18n";
import { createStore } from "@/platform/store";

type EmojiGroupId = NotoPickerGroup["group"];

interface GroupLook {
  label: string;
  /** Code of the emoji on its tab. */
  icon: string;
}

export const EMOJI_GROUPS: Record<EmojiGroupId, GroupLook> = {
  "smileys-emotion": { label: "Смайлики", icon: "1f600" },
  "people-body": { label: "Люди", icon: "1f44b" },
  "animals-nature": { label: "Животные и природа", icon: "1f43b" },
  "food-drink": { label: "Еда и напитки", icon: "1f354" },
  "travel-places": { label: "Путешествия", icon: "1f697" },
  activities: { label: "Занятия", icon: "26bd" },
  objects: { label: "Предметы", icon: "1f4a1" },
  symbols: { label: "Символы", icon: "2764_fe0f" },
  flags: { label: "Флаги", icon: "1f3c1" },
};

const SKIN_TONE = /_1f3f[b-f]/;
const MOST_FOUND = 120;
/** Below it lie signs that are drawn as letters unless U+FE0F follows them. */
const FIRST_PICTURE = 0x2fff;

/** The groups without variants in other skin tones; null before the first answer, none after a failure. */
export const emojiGroups = createStore<readonly NotoPickerGroup[] | null>(null);

/** Loads the groups once for as long as the page lives; after a failure it can be called again. */
export async function loadEmojiGroups(): Promise<void> {
  if (emojiGroups.get()?.length) return;
  try {
    const groups = await loadNotoPicker();
    emojiGroups.set(
      groups.map(({ group, items }) => ({ group, items: items.filter(([code]) => !SKIN_TONE.test(code)) })),
    );
  } catch (error) {
    emojiGroups.set([]);
    throw error;
  }
}

/** The emoji as a text. */
export function emojiFromCode(code: string): string {
  const points = code.split("_").map((point) => Number.parseInt(point, 16));
  const [first = 0, ...others] = points;
  return String.fromCodePoint(...points) + (others.length === 0 && first < FIRST_PICTURE ? "\uFE0F" : "");
}

const COLUMNS: Record<Language, 1 | 2 | 3> = { ru: 1, en: 2, ko: 3 };

/** Codes of the emoji that a search in this language or in English finds; null when nothing is searched. */
export function findEmoji(
  groups: readonly NotoPickerGroup[],
  search: string,
  language: Language,
): string[] | null {
  const query = search.trim().toLowerCase();
  if (!query || groups.length === 0) return null;
  const column = COLUMNS[language];
  const found: string[] = [];
  for (const { items } of groups) {
    for (const row of items) {
      if (!row[column].includes(query) && !row[2].includes(query)) continue;
      found.push(row[0]);
      if (found.length === MOST_FOUND) return found;
    }
  }
  return found;
}
