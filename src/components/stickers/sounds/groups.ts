import { translate } from "@/platform/i18n";
import type { NotificationSound } from "@/server/api/records";

/** The sounds of one pack; packs may share a name. */
export interface SoundGroup {
  /** The pack's id; empty for sounds without one. */
  key: string;
  name: string;
  sounds: NotificationSound[];
}

export interface SoundSearch {
  search: string;
  /** Id of the chosen sound: listed even if its pack isn't offered. */
  current?: string | null;
  withAdult: boolean;
}

export const groupKeyOf = ({ pack, pack_name }: NotificationSound): string => pack ?? pack_name ?? "";

const byName = new Intl.Collator("ru");

export function groupSounds(
  catalogue: readonly NotificationSound[],
  { search, current, withAdult }: SoundSearch,
): SoundGroup[] {
  const query = search.trim().toLowerCase();
  const groups = new Map<string, SoundGroup>();
  for (const sound of catalogue) {
    const { id, name, pack_name, pack_mine, pack_adult } = sound;
    const isListed = id === current || (pack_mine !== false && (!pack_adult || withAdult));
    if (!isListed || ![name, pack_name].some((text) => text?.toLowerCase().includes(query))) continue;
    const key = groupKeyOf(sound);
    const group = groups.get(key) ?? { key, name: pack_name ?? "", sounds: [] };
    group.sounds.push(sound);
    groups.set(key, group);
  }
  return [...groups.values()].sort(
    (a, b) => Number(a.key === "") - Number(b.key === "") || byName.compare(a.name, b.name),
  );
}

/** The service's own pack has a name of ours; people's names stay as they are. */
export function groupTitle({ key, name }: SoundGroup): string {
  if (key === "") return translate("Отдельные звуки");
  return name === "Разное" ? translate("Разное") : name;
}
