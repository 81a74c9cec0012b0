const shown = new Set<string>();

/** Remembers that a medium was on screen: next time it is there at once, without placeholder and fade. */
export function markMediaShown(key: string | null | undefined): void {
  if (key) shown.add(key);
}

export const wasMediaShown = (key: string | null | undefined): boolean => !!key && shown.has(key);
