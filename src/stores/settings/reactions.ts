import { useSyncExternalStore } from "react";
import { listen } from "@/platform/cleanup";
import { on, raise } from "@/platform/events";
import { readStoredJson, writeStored } from "@/platform/storage";
import type { ReactionPick } from "@/server/api/records";
import { changeProfile } from "@/stores/profile";

interface ReactionOption {
  emoji: string;
  /** A source text: translated when shown. */
  label: string;
}

export const REACTIONS: readonly ReactionOption[] = [
  { emoji: "\u2764\uFE0F", label: "Лайк" },
  { emoji: "👍", label: "Класс" },
  { emoji: "👎", label: "Дизлайк" },
  { emoji: "🔥", label: "Огонь" },
  { emoji: "😂", label: "Смех" },
  { emoji: "😮", label: "Удивление" },
  { emoji: "😢", label: "Грусть" },
  { emoji: "🎉", label: "Праздник" },
  { emoji: "🤔", label: "Задумался" },
  { emoji: "👏", label: "Аплодисменты" },
  { emoji: "✅", label: "Согласен" },
  { emoji: "❌", label: "Не согласен" },
];

export const EXTRA_REACTIONS: readonly ReactionOption[] = [
  { emoji: "⭐", label: "Интересно" },
  { emoji: "💡", label: "Идея" },
  { emoji: "👀", label: "Вау" },
  { emoji: "🤢", label: "Фу" },
  { emoji: "💯", label: "Супер" },
  { emoji: "🤝", label: "Поддержка" },
  { emoji: "🙏", label: "Спасибо" },
  { emoji: "💖", label: "Забота" },
];

/** What the server tells reactions apart by; a standard emoji is its own key. */
export const reactionKey = (reaction: { key?: string; emoji: string }): string =>
  reaction.key || reaction.emoji;

/** The source text of a standard reaction, else the emoji itself. */
export function reactionLabel(pick: ReactionPick): string {
  const option = [...REACTIONS, ...EXTRA_REACTIONS].find(({ emoji }) => emoji === pick.key);
  return option?.label ?? pick.emoji ?? "";
}

const STORAGE_KEY = "velk:setting:quick_reaction";

/** What a double tap puts until the user chooses something else. */
export const DEFAULT_QUICK_REACTION: ReactionPick = { key: "\u2764\uFE0F", emoji: "\u2764\uFE0F" };

/** Undefined until it was read from the storage; null is "no choice". */
let chosen: ReactionPick | null | undefined;

export function asReactionPick(value: unknown): ReactionPick | null {
  const hasKey = typeof value === "object" && value !== null && "key" in value;
  return hasKey && typeof value.key === "string" && value.key ? (value as ReactionPick) : null;
}

export function chosenQuickReaction(): ReactionPick | null {
  if (chosen === undefined) chosen = asReactionPick(readStoredJson(STORAGE_KEY));
  return chosen;
}

export const isSameReactionPick = (one: ReactionPick | null, other: ReactionPick | null): boolean =>
  JSON.stringify(one) === JSON.stringify(other);

/** The reaction that a double tap on a message puts. */
export const getQuickReaction = (): ReactionPick => chosenQuickReaction() ?? DEFAULT_QUICK_REACTION;

export const useQuickReaction = (): ReactionPick =>
  useSyncExternalStore(subscribe, getQuickReaction, getQuickReaction);

const subscribe = (listener: () => void) => on("velk:quick-reaction", listener);

/** Chooses for this device and, unless `sync` is off, for the account. */
export function setQuickReaction(pick: ReactionPick | null, { sync = true }: { sync?: boolean } = {}): void {
  const previous = chosenQuickReaction();
  chosen = pick;
  writeStored(STORAGE_KEY, pick && JSON.stringify(pick), "device");
  if (!isSameReactionPick(previous, pick)) raise("velk:quick-reaction");
  // the choice stays on this device even when the server refuses it
  if (sync) void changeProfile("quick_reaction", pick);
}

// chosen in another tab
if (typeof window !== "undefined") {
  listen(window, "storage", ({ key }: StorageEvent) => {
    if (key !== STORAGE_KEY) return;
    chosen = undefined;
    raise("velk:quick-reaction");
  });
}
