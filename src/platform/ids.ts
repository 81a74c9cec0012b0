/** A UUID. Only secure pages have `randomUUID`; a phone in the same network opens a plain one. */
export function newUuid(): string {
  if (crypto.randomUUID) return crypto.randomUUID();
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = (bytes[6]! & 0x0f) | 0x40; // version 4
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
}

const PLACE_DIGITS = 4;

/** Ids for things that are made together and may arrive in any order: `sortByPlace` restores the order of making. */
export function newUuids(count: number): string[] {
  const common = newUuid().slice(0, -PLACE_DIGITS);
  return Array.from({ length: count }, (_, at) => common + at.toString(16).padStart(PLACE_DIGITS, "0"));
}

/** Sorts in place if all ids come from one call of `newUuids`; otherwise the list stays as it is. */
export function sortByPlace<T>(items: T[], nameOf: (item: T) => string): void {
  const commons = new Set(items.map((item) => nameOf(item).slice(0, -PLACE_DIGITS)));
  if (commons.size === 1) items.sort((a, b) => (nameOf(a) < nameOf(b) ? -1 : 1));
}

/** Runs `act` with an id that stays the same for every try of the same `what`. */
export type Repeat = <T>(what: string, act: (id: string) => Promise<T>) => Promise<T>;

/**
 * For actions that a user repeats after a failure: the first try may have reached the server, and only its answer was
 * lost. The same id lets the server recognise the second try. After a success the next one gets a new id.
 */
export function repeatable(): Repeat {
  const ids = new Map<string, string>();
  return async (what, act) => {
    const id = ids.get(what) ?? newUuid();
    ids.set(what, id);
    const result = await act(id);
    ids.delete(what);
    return result;
  };
}
