import type { MarkType } from "@/platform/markup";

/* not shown: Latin and Russian letters on the same keys; a capital is typed with Shift */
const MARK_KEYS: Record<string, MarkType> = {
  b: "bold",
  и: "bold",
  i: "italic",
  ш: "italic",
  u: "underline",
  г: "underline",
  X: "strike",
  Ч: "strike",
  M: "code",
  Ь: "code",
  P: "spoiler",
  З: "spoiler",
};

type Key = Pick<KeyboardEvent, "key" | "ctrlKey" | "metaKey" | "altKey" | "shiftKey">;

/** The formatting that a key press asks for. */
export function markOfKey({ key, ctrlKey, metaKey, altKey, shiftKey }: Key): MarkType | undefined {
  if (altKey || !(ctrlKey || metaKey)) return undefined;
  // Caps Lock turns the letters round
  return MARK_KEYS[shiftKey ? key.toUpperCase() : key.toLowerCase()];
}

/** An input method is at work: its keys, Enter too, are its own. */
export const isComposing = ({ isComposing: is, keyCode }: KeyboardEvent): boolean => is || keyCode === 229;
