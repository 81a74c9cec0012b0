import { emojiRegex } from "@/components/content/emoji";
import type { EffectKind, Message, TextEntity } from "@/server/api/records";

interface EffectOffer {
  key: EffectKind;
  /** Source texts. */
  label: string;
  hint: string;
  icon: string;
}

/** What a message can do to the whole screen, in the order of the menus. */
export const EFFECTS: readonly EffectOffer[] = [
  { key: "burst", label: "Глюк", hint: "Высыплется по всему экрану", icon: "💥" },
  { key: "rain", label: "Ливень", hint: "Упадёт сверху и соберётся в кучу", icon: "🌧️" },
  { key: "scream", label: "Скример", hint: "Выскочит во весь экран и затрясётся", icon: "😱" },
  { key: "rage", label: "Ярость", hint: "Затрясётся от злости и покраснеет", icon: "😡" },
];

/** The longest text that can carry an effect, in characters without the blanks around them. */
export const EFFECT_TEXT_LIMIT = 100;

const MOST_EMOJI = 6;

/** What flies over the screen: emoji without their words, a text, or a sticker by its file. */
export type EffectPayload = { kind: EffectKind } & (
  | { emoji: readonly string[] }
  | { text: string; entities: readonly TextEntity[] }
  | { sticker: string }
);

const isEffectKind = (value: unknown): value is EffectKind => EFFECTS.some(({ key }) => key === value);

export const fitsEffectLimit = (text: string | null | undefined): boolean =>
  [...(text ?? "").trim()].length <= EFFECT_TEXT_LIMIT;

/** What a text shows with an effect; nothing when it is empty or too long for one. */
export function buildEffect(
  kind: EffectKind,
  text: string | null | undefined,
  entities?: readonly TextEntity[] | null,
): EffectPayload | null {
  const words = text?.trim();
  if (!text || !words || !fitsEffectLimit(words)) return null;
  // "rage" shows the whole text and not its emoji alone
  const emoji = kind === "rage" ? [] : [...new Set(words.match(emojiRegex()))].slice(0, MOST_EMOJI);
  if (emoji.length > 0) return { kind, emoji };
  // only the end is trimmed: entities count from the text's beginning
  return { kind, text: text.trimEnd(), entities: entities ?? [] };
}

/** What a message shows over the whole screen, if anything. */
export function effectOfMessage({
  effect,
  sticker,
  content,
  entities,
}: Pick<Message, "effect" | "sticker" | "content" | "entities">): EffectPayload | null {
  if (!isEffectKind(effect)) return null;
  if (sticker?.file_url) return { kind: effect, sticker: sticker.file_url };
  return buildEffect(effect, content, entities);
}
