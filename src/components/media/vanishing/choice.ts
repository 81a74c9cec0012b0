import { readStored, writeStored } from "@/platform/storage";

const STORAGE_KEY = "velk:deleteAnim";

export const DELETE_ANIMATIONS = ["eat", "break", "shred", "redact", "pop", "burn", "dissolve"] as const;
export type DeleteAnimation = (typeof DELETE_ANIMATIONS)[number];

/** Source texts: translated when shown. */
export const DELETE_ANIMATION_LABELS: Readonly<Record<DeleteAnimation, string>> = {
  eat: "Съели",
  break: "Сломали",
  shred: "Шредер",
  redact: "Замазывание",
  pop: "Надули и лопнули",
  burn: "Сжигание",
  dissolve: "Растворение",
};

const isKnown = (key: unknown): key is DeleteAnimation => DELETE_ANIMATIONS.some((known) => known === key);

/** How deleted messages go on this device. */
export function getDeleteAnimation(): DeleteAnimation | "random" {
  const stored = readStored(STORAGE_KEY);
  return isKnown(stored) ? stored : "random";
}

export function setDeleteAnimation(key: DeleteAnimation | "random"): void {
  writeStored(STORAGE_KEY, key === "random" ? null : key, "device");
}

let lastPick: DeleteAnimation | undefined;

/** The way the next message goes; by chance never the same twice in a row. */
export function pickDeleteAnimation(): DeleteAnimation {
  // set in the browser's console to try one out
  const wanted = (globalThis as { __velkDeleteAnim?: unknown }).__velkDeleteAnim;
  if (isKnown(wanted)) return wanted;
  const chosen = getDeleteAnimation();
  if (chosen !== "random") return chosen;
  const others = DELETE_ANIMATIONS.filter((key) => key !== lastPick);
  lastPick = others[Math.floor(Math.random() * others.length)]!;
  return lastPick;
}
