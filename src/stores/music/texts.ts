import { plural, translate } from "@/platform/i18n";
import { stationShareLink } from "@/platform/links";
import { ownProfile } from "@/stores/profile";

/** A default name comes from the service and is translated; any other is somebody's own. */
export const playlistDisplayName = ({ name, is_default }: { name: string; is_default?: boolean }): string =>
  is_default ? translate(name) : name;

/** Whether this is the user's own name: names are unique whatever their case. */
export const isOwnName = (name: string): boolean =>
  name.toLowerCase() === ownProfile.get()?.username.toLowerCase();

export const trackCountText = (count: number): string => plural(count, "{n} трек", "{n} трека", "{n} треков");

export const listenerCountText = (count: number): string =>
  plural(count, "{n} слушает", "{n} слушают", "{n} слушают");

/** How often a playlist was played and liked; empty while nobody did either. */
export function playlistCountersText(plays = 0, likes = 0): string {
  const heard = plays !== 0 && plural(plays, "{n} прослушивание", "{n} прослушивания", "{n} прослушиваний");
  return [heard, likes !== 0 && `♥ ${likes}`].filter(Boolean).join(" · ");
}

/** Never translated: the card of a station that has ended finds the name between these marks. */
export const stationShareText = (name: string, id: string): string =>
  `${"Эфир «{name}»".replace("{name}", () => name)} ${stationShareLink(id)}`;
