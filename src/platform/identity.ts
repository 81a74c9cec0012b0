type Fields = Record<string, unknown>;

/** Whether two records say the same; a missing field and an undefined one do. */
export function isSameRecord(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== "object" || typeof b !== "object" || a === null || b === null) return false;
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  // no `Object.keys`, which makes a list each time: 1,000 chats are compared at every refresh
  for (const key in a) if (!isSameRecord((a as Fields)[key], (b as Fields)[key])) return false;
  for (const key in b) if (!(key in a) && (b as Fields)[key] !== undefined) return false;
  return true;
}

/** The held record when the next one says nothing new: its screen isn't drawn again. */
export const keepIdentity = <T>(held: T, next: T): T => (isSameRecord(held, next) ? held : next);

/** The next list with the held records where they didn't change, and the held list when nothing did. */
export function keepIdentities<T extends { id: string }>(
  held: readonly T[],
  next: readonly T[],
): readonly T[] {
  if (held === next) return held;
  const heldById = new Map(held.map((record) => [record.id, record]));
  const merged = next.map((record) => {
    const known = heldById.get(record.id);
    return known ? keepIdentity(known, record) : record;
  });
  const isSame = merged.length === held.length && merged.every((record, at) => record === held[at]);
  return isSame ? held : merged;
}
