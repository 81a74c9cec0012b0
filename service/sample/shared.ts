/*
 * Writes the conversation of Katya and Anna as one text with links to things already in the
 * service. The station, playlist, channel, sticker pack and sound pack are looked up by owner or
 * name, so they have to be stored before this runs: a lookup that finds nothing doesn't throw but
 * leaves the link without a usable id. The theme is the exception, as it comes from drawThemes
 * during the call.
 */
import { randomUUID } from "node:crypto";
import { messagesOf, rooms } from "../chatting/rooms";
import type { Service } from "../context";
import { Library } from "../library";
import { soundPacksOf } from "../resources/sound-packs";
import { stationsOf } from "../stations";
import { packsOf } from "../stickers";
import { type Login, PEOPLE } from "./people";
import type { Talk } from "./talks";
import { drawThemes } from "./themes";

/** Katya and Anna show each other films and pass on links of every kind, some of which lead nowhere any more. */
export function linkTalk(service: Service, ids: Record<Login, string>): Talk {
  const theme = drawThemes(service, ids).evening;
  const station = stationsOf(service).find(({ owner }) => owner === ids.sonya);
  // Reached through Sonya's station, so that the playlist link and the broadcast link speak of the
  // same playlist.
  const playlist = new Library(service).playlists.get(station?.playlist ?? "");
  const channel = rooms(service).find((room) => room.channel?.username === "walks");
  // Skips the channel's first message and takes the second, so this depends on the order in which
  // the channel was filled.
  const [, ducks] = channel ? messagesOf(service, channel).all() : [];
  const guests = packsOf(service).find(({ name }) => name === "Первые гости");
  const bells = soundPacksOf(service).find(({ name }) => name === "Мастерская");
  // Joins without adding a slash, so each path has to begin with one.
  const link = (path: string) => service.settings.webHost + path;
  // The text begins and ends with a line break. One link gets a fresh random id, so it differs
  // from call to call.
  return {
    people: ["katya", "anna"],
    minutesAgo: 95,
    lines: `
katya: Еду к вам на дачу и снимаю окно. Минута тишины и сосен [send road]
anna: Смотрю третий раз. Как дышится хорошо
katya: А у моря было вот так [send waves]
katya: И расскажу, как мы искали оранжерею. Там долго, поставь чайник
katya: [voice]
anna: Чайник кончился раньше истории [😂 katya]
--- 5h
katya: Ань, я теперь пишу про прогулки! ${link("/c/walks")}
anna: Уже подписалась. Утки отдельно хороши ${link(`/c/walks?post=${ducks?.id ?? ""}`)} [❤️ katya]
katya: В воскресенье идём через старую оранжерею, но это пока секрет [spoiler через старую оранжерею]
--- 20h
anna: Позови Соню, без музыки не то: ${link(`/u/${encodeURIComponent(PEOPLE.sonya.username)}`)}
katya: Позвала! Она собрала плейлист на всю дорогу ${link(`/pl/${playlist?.share_token}`)}
katya: И прямо сейчас его крутит: эфир «${playlist?.name}» ${link(`/air/${station?.id}`)}
anna: А мне Борис прислал звонки своих велосипедов ${link(`/sp/${bells?.id}`)}
katya: Беру! И лови медведя на любой случай ${link(`/stp/${guests?.id}`)}
--- 3h
anna: Лена под это дело тему нарисовала ${link(`/t/${theme.id}`)} [🔥 katya]
katya: А прошлогодний плейлист ещё жив? ${link("/pl/last-year")}
anna: Похоже, нет. И эфир «Осень» ${link(`/air/${randomUUID()}`)} тоже
katya: Ничего, насвистим сами 😀🎶
`,
  };
}
