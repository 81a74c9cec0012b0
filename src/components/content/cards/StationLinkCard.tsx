/*
 * Draws the card for a link to a radio station. While the station is on air, the card shows its
 * name, host, listeners and current track, and both the card and its button lead to the music page
 * with the station's id. When it is gone, the card says so and offers no action.
 */
import { Radio, RadioTower } from "lucide-react";
import { useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { parseStationLink } from "@/platform/markup";
import { api, useAsked } from "@/server/api";
import { listenerCountText, playlistDisplayName } from "@/stores/music";
import { CardAction, CardBox, type CardProps, CardSign } from "./CardBox";

export interface StationLinkCardProps extends CardProps {
  /** The message's text, which contains the station's name. */
  text: string;
}

export function StationLinkCard({ url, text, own }: StationLinkCardProps) {
  const t = useT();
  const id = parseStationLink(url);
  const [loaded] = useAsked(id, () => api.getStation(id!));
  if (id === null) return null;
  // The reply has no name while it is loading or missing, so the message's text lends one: "Слушай
  // «Осень»!" gives "Осень". The first non-empty pair of quotes counts, and without one the name
  // is undefined.
  const name = /«([^»]+)»/.exec(text)?.[1];
  if (loaded.state === "missing") {
    return (
      <CardBox
        own={own}
        picture={
          <CardSign>
            <Radio size={22} />
          </CardSign>
        }
        title={name ? t("Эфир «{name}»", { name }) : t("Эфир")}
        subtitle={t("Эфир закончен")}
      />
    );
  }
  const payload = loaded.state === "ready" ? loaded.value : null;
  const station = payload?.station;
  const track = payload?.now?.track;
  // Only navigates; the music page gets the id in its state.
  const listen = () => navigate("/music", { state: { stationId: id } });
  // A paused station shows "Пауза" in place of the listeners, whose count is taken as 0 if absent.
  const state = station && (station.paused ? t("Пауза") : listenerCountText(station.listeners ?? 0));
  // Decides on the green dot, which is therefore missing during loading and in a pause.
  const isLive = station && !station.paused;
  return (
    <CardBox
      own={own}
      onOpen={listen}
      picture={
        <CardSign>
          <span className="relative">
            <RadioTower size={22} />
            {isLive && <span className="absolute -top-1 -right-1.5 size-2 rounded-pill bg-online" />}
          </span>
        </CardSign>
      }
      title={station ? playlistDisplayName(station) : (name ?? t("Загрузка…"))}
      subtitle={station ? `${station.channel?.name ?? station.owner.username} · ${state}` : ""}
    >
      {track && (
        <p className="pointer-events-none relative truncate px-0.5 text-small">
          {track.artist ? `${track.artist} — ${track.title}` : track.title}
        </p>
      )}
      <CardAction onTap={listen}>{t("Слушать")}</CardAction>
    </CardBox>
  );
}
