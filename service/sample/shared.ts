import { randomUUID } from "node:crypto";
import type { Theme } from "@/server/api/records";
import { messagesOf, rooms } from "../chatting/rooms";
import type { Service } from "../context";
import { Library } from "../library";
import { soundPacksOf } from "../resources/sound-packs";
import type { StoredTheme } from "../resources/themes";
import { stationsOf } from "../stations";
import { packsOf } from "../stickers";
import { type Login, PEOPLE } from "./people";
import type { Talk } from "./talks";

/** An evening in the park: plum, amber and a last bit of sun. */
const EVENING: Pick<Theme, "base" | "colors" | "shape"> = {
  base: "dark",
  colors: {
    background: "#241C2C",
    foreground: "#FFF6EC",
    surface1: "#31263C",
    surface2: "#372B43",
    surface3: "#3F324D",
    surface4: "#4A3B5A",
    mutedForeground: "#CDBFD3",
    subtleForeground: "#AD9DB6",
    primary: "#FFB36B",
    primaryForeground: "#3A2230",
    primaryDeep: "#E08D45",
    accent: "#FFB36B",
    accentForeground: "#3A2230",
    destructive: "#FF7A6B",
    destructiveForeground: "#24130F",
    success: "#8FD58A",
    successForeground: "#16280F",
    online: "#FFD27A",
    amber: "#FFC04D",
    border: "#5B4869",
    divider: "#463753",
    ring: "#FFB36B",
    ink: "#FFF6EC",
    accentSoft: "#4A3440",
    bubbleOwn: "#8A4B5E",
    bubbleOwnFg: "#FFFFFF",
    bubbleIn: "#6E5C80",
    bubbleInFg: "#FFFFFF",
    chatCanvas: "#1E1725",
    triRim: "#FFB36B",
    pet: "#E08D45",
  },
  shape: {
    style: "soft",
    radius: 20,
    radiusField: 20,
    borderWidth: 1,
    shadowOffset: 0,
    iconStroke: 1.75,
    rowCards: false,
    floatingNav: true,
  },
};

/** Lena's theme. */
const makeTheme = (service: Service, ids: Record<Login, string>) =>
  service.store.collection<StoredTheme>("themes").put({
    id: randomUUID(),
    name: "Вечерний парк",
    ...EVENING,
    owner: ids.lena,
    is_public: true,
    created_at: service.now(),
    installed_by: [ids.katya],
    counted: [ids.katya, ids.sonya],
  });

/** Katya and Anna show each other films and pass on links of every kind, some of which lead nowhere any more. */
export function linkTalk(service: Service, ids: Record<Login, string>): Talk {
  const theme = makeTheme(service, ids);
  const station = stationsOf(service).find(({ owner }) => owner === ids.sonya);
  const playlist = new Library(service).playlists.get(station?.playlist ?? "");
  const channel = rooms(service).find((room) => room.channel?.username === "walks");
  const [, ducks] = channel ? messagesOf(service, channel).all() : [];
  const guests = packsOf(service).find(({ name }) => name === "Первые гости");
  const bells = soundPacksOf(service).find(({ name }) => name === "Мастерская");
  const link = (path: string) => service.settings.webHost + path;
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
