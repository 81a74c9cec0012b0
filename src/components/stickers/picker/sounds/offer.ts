import type { NotificationSound } from "@/server/api/records";

/** The name under which sounds without a pack stand. */
export const LOOSE = "Разное";

export const packOf = ({ pack_name }: NotificationSound): string => pack_name || LOOSE;

/** The sounds that a user may choose from, by the names of their packs, in the catalogue's order. */
export function offeredPacks(
  sounds: readonly NotificationSound[],
  withAdult: boolean,
): Map<string, NotificationSound[]> {
  const packs = new Map<string, NotificationSound[]>();
  for (const sound of sounds) {
    if (sound.pack_mine === false || (sound.pack_adult && !withAdult)) continue;
    const pack = packs.get(packOf(sound)) ?? [];
    packs.set(packOf(sound), [...pack, sound]);
  }
  return packs;
}

export function findSounds(sounds: readonly NotificationSound[], search: string): NotificationSound[] {
  const query = search.trim().toLowerCase();
  return sounds.filter(({ name }) => name.toLowerCase().includes(query));
}
