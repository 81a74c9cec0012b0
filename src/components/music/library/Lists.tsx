/*
 * Draws the start view of the music page: stations on air, the user's own playlists, and those
 * that contacts have opened. The lists come from one shared store, where null means not loaded yet
 * and an empty array means there is nothing. Rows only report what was pressed through callbacks;
 * the parent then replaces this view with the chosen one. The only local state is whether the form
 * for a new playlist is open, so it is closed again after coming back.
 */
import { Headphones, Plus, Radio } from "lucide-react";
import { type ReactNode, type RefObject, useState } from "react";
import {
  Avatar,
  classes,
  HeaderIconButton,
  SettingsCard,
  SettingsLabel,
  SettingsRow,
} from "@/components/kit";
import { MusicPage } from "@/components/music/frame";
import { PlaylistCover } from "@/components/music/playlists";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import type { Playlist, Station } from "@/server/api/records";
import {
  musicLists,
  playlistCountersText,
  playlistDisplayName,
  trackCountText,
  useStation,
} from "@/stores/music";
import { NewPlaylist } from "./NewPlaylist";

/**
 * "place" and "visit" have to outlive this component, which is unmounted while another view is
 * open. They bring back the scroll position and, after a return by keyboard, the focus.
 */
interface ListsProps {
  onPlaylist: (playlist: Playlist) => void;
  onPublicPlaylist: (playlist: Playlist) => void;
  onStation: (station: Station) => void;
  onLive?: () => void;
  place: RefObject<number>;
  visit: string;
}

/**
 * The same size as the avatars that stand in for a missing cover, so labels line up in mixed
 * lists.
 */
const COVER = "size-10 rounded-[12px] text-primary";

export function Lists({ onPlaylist, onPublicPlaylist, onStation, onLive, place, visit }: ListsProps) {
  const t = useT();
  const { playlists, publicPlaylists, stations } = useStore(musicLists);
  // Marks the row of the station that is being listened to; its listener count is highlighted.
  const { stationId } = useStation();
  const [isAdding, setAdding] = useState(false);
  // what came later would push away under a finger what stands below it
  const isLoading = playlists === null || stations === null;
  // Contacts' playlists wait for both lists above them, even when they arrive first. If they come
  // while the stations are still null, this stays null and the section shows its loading note.
  // Once everything above is in place, null can only mean that they are not loaded themselves.
  const others = isLoading ? null : publicPlaylists;
  return (
    <MusicPage
      title={t("Музыка")}
      left={<span className="w-[37px]" />}
      right={
        <HeaderIconButton
          label={t("Новый плейлист")}
          aria-expanded={isAdding}
          onClick={() => setAdding(!isAdding)}
        >
          <Plus size={20} className={classes("transition-transform", isAdding && "rotate-45")} />
        </HeaderIconButton>
      }
      onLive={onLive}
      place={place}
      visit={visit}
    >
      {isAdding && (
        <NewPlaylist
          onCreated={(playlist) => {
            // The form is closed as the new playlist opens, and the parent gets the playlist that
            // was just created rather than looking it up in the list.
            setAdding(false);
            onPlaylist(playlist);
          }}
        />
      )}
      {stations && stations.length > 0 && (
        <section>
          <SettingsLabel>{t("В эфире")}</SettingsLabel>
          <SettingsCard>
            {stations.map((station) => (
              <StationRow
                key={station.id}
                station={station}
                isHeard={station.id === stationId}
                onOpen={() => onStation(station)}
              />
            ))}
          </SettingsCard>
        </section>
      )}
      <section>
        {isLoading ? (
          <Note>{t("Загрузка…")}</Note>
        ) : (
          <SettingsCard>
            {playlists.map((playlist) => (
              <SettingsRow
                key={playlist.id}
                leading={
                  <PlaylistCover url={playlist.cover_url} isDefault={playlist.is_default} className={COVER} />
                }
                label={playlistDisplayName(playlist)}
                hint={joined(
                  playlist.is_public && t("Видят собеседники"),
                  playlistCountersText(playlist.plays, playlist.likes),
                )}
                value={<Count>{trackCountText(playlist.tracks_count ?? 0)}</Count>}
                onClick={() => onPlaylist(playlist)}
              />
            ))}
          </SettingsCard>
        )}
        <Caption>
          {t("Музыка берётся из переписки: нажмите «+» у аудиофайла в чате, на Стене или в канале.")}
        </Caption>
      </section>
      <section>
        <SettingsLabel>{t("Плейлисты собеседников")}</SettingsLabel>
        {others === null && <Note>{t("Загрузка…")}</Note>}
        {others?.length === 0 && (
          <Caption>
            {t(
              "Пока никто из собеседников не открыл свои плейлисты. Свой можно открыть значком глобуса в плейлисте.",
            )}
          </Caption>
        )}
        {others && others.length > 0 && (
          <SettingsCard>
            {others.map((playlist) => (
              <SettingsRow
                key={playlist.id}
                leading={
                  playlist.cover_url ? (
                    <PlaylistCover url={playlist.cover_url} className={COVER} />
                  ) : (
                    <Avatar
                      id={playlist.owner?.id}
                      avatarUrl={playlist.owner?.avatar_url}
                      className="size-10"
                    />
                  )
                }
                label={playlistDisplayName(playlist)}
                hint={joined(playlist.owner?.username, playlistCountersText(playlist.plays, playlist.likes))}
                value={<Count>{trackCountText(playlist.tracks_count ?? 0)}</Count>}
                onClick={() => onPublicPlaylist(playlist)}
              />
            ))}
          </SettingsCard>
        )}
      </section>
    </MusicPage>
  );
}

/** A line may end between the parts, after the dot, not inside the last one. */
const joined = (...parts: Array<string | false | undefined>) =>
  parts
    .filter(Boolean)
    .join(" · ")
    .replaceAll(" ·", "\u00a0·")
    .replace(/([♥▶]) /g, "$1\u00a0");

/**
 * This and the helpers around it are constants declared below the component that uses them. That
 * works because they are read only while rendering, when the whole module has run; using them at
 * the top level above would throw.
 */
const Count = ({ children }: { children: ReactNode }) => (
  <span className="figures text-small">{children}</span>
);

/**
 * The status role lets screen readers announce the loading text without moving the focus to it.
 */
const Note = ({ children }: { children: ReactNode }) => (
  <p role="status" className="py-6 text-center text-row text-muted-foreground">
    {children}
  </p>
);

const Caption = ({ children }: { children: ReactNode }) => (
  <p className="px-4 pt-2 text-small text-muted-foreground">{children}</p>
);

interface StationRowProps {
  station: Station;
  isHeard: boolean;
  onOpen: () => void;
}

/**
 * A station belongs to a channel or directly to a person. Its own cover comes first; without one
 * the avatar of the channel is shown, or of the owner if there is no channel. A pause turns the
 * badge from red to grey and puts the word for it before the track title, in place of the "▶"
 * sign.
 */
function StationRow({ station, isHeard, onOpen }: StationRowProps) {
  const t = useT();
  const { channel, owner, mine, paused, now_title, cover_url, listeners } = station;
  const who = channel ?? owner;
  // The channel's name wins even on the user's own station; "mine" matters only without a channel.
  // A channel "Jazz" is therefore listed as "Jazz" to its owner too. Without a current title the
  // hint consists of this name alone, because empty parts are dropped when it is joined.
  const name = channel?.name ?? (mine ? t("Ваш эфир") : owner.username);
  return (
    <SettingsRow
      leading={
        <span className="relative">
          {cover_url ? (
            <PlaylistCover url={cover_url} className={COVER} />
          ) : (
            <Avatar id={who.id} avatarUrl={who.avatar_url} className="size-10" />
          )}
          <span
            className={classes(
              "absolute -right-1 -bottom-1 grid size-4.5 place-items-center rounded-pill text-white ring-2 ring-card",
              paused ? "bg-muted-foreground" : "bg-destructive",
            )}
          >
            <Radio aria-hidden size={11} />
          </span>
        </span>
      }
      label={playlistDisplayName(station)}
      hint={joined(name, now_title && `${paused ? t("пауза") : "▶"} ${now_title}`)}
      value={
        <span
          className={classes(
            "figures flex items-center gap-1 text-small",
            isHeard && "font-semibold text-primary",
          )}
        >
          <Headphones aria-hidden size={14} />
          {listeners}
        </span>
      }
      onClick={onOpen}
    />
  );
}
