import { readStoredJson, writeStored } from "@/platform/storage";
import { api } from "@/server/api";

const MOST_STORED = 200;

/** Ids of messages whose full-screen effect this device has shown. */
class SeenEffects {
  #ids: Set<string> | null = null;

  constructor(private readonly storageKey: string) {}

  /** Read at the first question, not when the module loads: a start may wipe another account's traces before. */
  #all(): Set<string> {
    if (!this.#ids) {
      const stored = readStoredJson(this.storageKey);
      this.#ids = new Set(Array.isArray(stored) ? stored.map(String) : []);
    }
    return this.#ids;
  }

  has = (id: string): boolean => this.#all().has(id);

  /** Marks messages as seen; gives those that weren't. */
  add(ids: readonly string[]): string[] {
    const seen = this.#all();
    const fresh = [...new Set(ids)].filter((id) => !seen.has(id));
    if (fresh.length === 0) return fresh;
    for (const id of fresh) seen.add(id);
    writeStored(this.storageKey, JSON.stringify([...seen].slice(-MOST_STORED)), "account");
    return fresh;
  }
}

export const seenEffectIds = new SeenEffects("velk:bursts");
export const seenActionIds = new SeenEffects("velk:actions-fx");

/** Before anything plays: the live event and the next sync bring the same message. */
export function markBurstsSeen(ids: readonly string[]): void {
  const fresh = seenEffectIds.add(ids);
  if (fresh.length > 0) api.markEffectsSeen(fresh).catch(() => {});
}

export const markActionEffectsSeen = (ids: readonly string[]): void => void seenActionIds.add(ids);
