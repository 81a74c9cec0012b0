import { emojiRegex } from "@/components/content/emoji";

/** How an action plays at the others; the labels are source texts for whoever writes actions. */
export const ACTION_EFFECTS = [
  { key: "pop", label: "Плашка: качается, вокруг копии эмодзи" },
  { key: "throw", label: "Бросок: эмодзи летит в экран и сползает по стеклу" },
  { key: "hug", label: "Объятие: плашку сжимает с боков" },
  { key: "wink", label: "Подмигивание: плашка становится глазом и подмигивает" },
] as const;

export type ActionFx = (typeof ACTION_EFFECTS)[number]["key"];

export const normalizeActionFx = (fx: string | null | undefined): ActionFx =>
  ACTION_EFFECTS.find(({ key }) => key === fx)?.key ?? "pop";

const MOST_EMOJI = 3;

/** The emoji of an action; a text without any counts as one. */
export const emojiOf = (text: string | null | undefined): string[] =>
  (text?.match(emojiRegex()) ?? [text?.trim() || "✨"]).slice(0, MOST_EMOJI);
