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

/** Names for what is made together and may arrive in any order: `sortByPlace` knows in which it was made. */
export function newUuids(count: number): string[] {
  const common = newUuid().slice(0, -PLACE_DIGITS);
  return Array.from({ length: count }, (_, at) => common + at.toString(16).padStart(PLACE_DIGITS, "0"));
}

/** Sorts in place, where all of them were made together. */
export function sortByPlace<T>(items: T[], nameOf: (item: T) => string): void {
  const commons = new Set(items.map((item) => nameOf(item).slice(0, -PLACE_DIGITS)));
  if (commons.size === 1) items.sort((a, b) => (nameOf(a) < nameOf(b) ? -1 : 1));
}

/** Does what is described so, under an id that is the same for all its tries. */
export type Repeat = <T>(what: string, act: (id: string) => Promise<T>) => Promise<T>;

/**
 * For what somebody does again when it has failed: it may have been done, and only the answer was lost. By its id the
 * server knows the second try. What has succeeded begins anew.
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
