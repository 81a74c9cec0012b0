/*
 * Draws the card for a shared playlist, where it can be played, liked, unfolded and copied.
 * `PlaylistLinkCard` turns the link into a token and loads the playlist; once that is ready,
 * `Shared` takes over with all the state of the card. `Shared` compares the player's current track
 * with the playlist's tracks, and the result steers both its main button and the rows of
 * `TrackList`. The token goes along to the calls and components that act on the shared playlist.
 */
import { ChevronDown, ListMusic, Pause, Play } from "lucide-react";
import { useState } from "react";
import { classes, useBusy } from "@/components/kit";
import { PlaylistCover, PlaylistStats, useResume } from "@/components/music/playlists";
import { useT } from "@/platform/i18n";
import { navigate } from "@/platform/links";
import { parsePlaylistLink } from "@/platform/markup";
import { toast } from "@/platform/toast";
import { api, useAsked } from "@/server/api";
import type { SharedPlaylistReply } from "@/server/api/records";
import { isOwnName, playFrom, playlistDisplayName, playOn, trackCountText } from "@/stores/music";
import { currentTrack, togglePlayback, usePlayerSelector } from "@/stores/player";
import {
  CardAction,
  CardBox,
  CardHead,
  CardLabel,
  type CardProps,
  CardShell,
  CardSign,
  PICTURE_BOX,
} from "./CardBox";
import { TrackList } from "./TrackList";

export function PlaylistLinkCard({ url, own }: CardProps) {
  const t = useT();
  const token = parsePlaylistLink(url);
  // The token is the key, so another link in the same place asks for another playlist.
  const [loaded] = useAsked(token, () => api.getSharedPlaylist(token!));
  if (token === null) return null;
  const sign = (
    <CardSign>
      <ListMusic size={22} />
    </CardSign>
  );
  if (loaded.state === "ready") return <Shared {...loaded.value} token={token} own={own} />;
  if (loaded.state === "loading")
    return <CardBox own={own} picture={sign} title={t("Загрузка…")} subtitle="" />;
  // What is left is "missing". Unlike the cards that fall back to the bare address, this one stays
  // and explains itself, without `onOpen` and so without a button.
  return (
    <CardBox
      own={own}
      picture={sign}
      title={t("Плейлист недоступен")}
      subtitle={t("Владелец закрыл ссылку.")}
    />
  );
}

interface SharedProps extends SharedPlaylistReply {
  token: string;
  own?: boolean;
}

/**
 * A component of its own, because its hooks need a loaded playlist and can't follow the early
 * returns above.
 */
function Shared({ playlist, owner, tracks, token, own }: SharedProps) {
  const t = useT();
  const isMine = isOwnName(owner);
  const [isListOpen, setListOpen] = useState(false);
  // Set after a copy was made; it replaces the button with a label, so this card doesn't offer a
  // second copy.
  const [isSaved, setSaved] = useState(false);
  const [isSaving, run] = useBusy();
  /** Tracks that were added to the user's own music from this card. */
  const [added, setAdded] = useState<readonly string[]>([]);
  /** The playing track if it is in this playlist: selecting only that redraws nothing as the time goes on. */
  const currentId = usePlayerSelector((state) => {
    // A live broadcast counts as no track here, even if it plays a song from this playlist.
    const id = state.live ? undefined : currentTrack(state)?.id;
    return tracks.some((track) => track.id === id) ? id : undefined;
  });
  // Stays false for music from elsewhere, so the button then reads "Слушать" although the player
  // is busy.
  const isPlaying = usePlayerSelector((state) => currentId !== undefined && state.playing);

  // Shared by `listen` and the rows of the list, so that both start the same queue from the same
  // source.
  const heard = { tracks, source: { playlistId: playlist.id, token }, isMine };
  const resume = useResume(playlist);
  const listen = () => {
    // Only the track's id is compared: if the current track is in this playlist, the tap pauses or
    // continues it in place. Otherwise playback starts with `heard` and the resume data.
    if (currentId !== undefined) void togglePlayback();
    else playOn(heard, resume);
  };
  const save = () =>
    run(async () => {
      // The server makes the copy from the token. The toast takes its name from the copy that
      // comes back, not from the playlist shown here.
      const copy = await api.savePlaylistCopy(token);
      setSaved(true);
      toast.success(t("Плейлист «{name}» у вас", { name: playlistDisplayName(copy) }));
    });

  const Sign = isPlaying ? Pause : Play;
  return (
    <CardShell own={own}>
      <button
        type="button"
        className="press rounded-[10px] text-left"
        onClick={() => navigate(`/pl/${encodeURIComponent(token)}`)}
      >
        <CardHead
          picture={
            <PlaylistCover url={playlist.cover_url} isDefault={playlist.is_default} className={PICTURE_BOX} />
          }
          title={playlistDisplayName(playlist)}
          subtitle={`${t("Плейлист {owner}", { owner })} · ${trackCountText(tracks.length)}`}
        />
      </button>
      <div className="px-0.5">
        <PlaylistStats {...playlist} token={token} own={isMine} />
      </div>
      <div className="flex flex-wrap gap-1.5">
        <CardAction onTap={listen} disabled={tracks.length === 0}>
          <Sign aria-hidden size={14} fill="currentColor" />
          {t(isPlaying ? "Пауза" : "Слушать")}
        </CardAction>
        <CardAction onTap={() => setListOpen(!isListOpen)} disabled={tracks.length === 0} isOpen={isListOpen}>
          {t("Треки")}
          <ChevronDown
            aria-hidden
            size={15}
            className={classes("transition-transform", isListOpen && "rotate-180")}
          />
        </CardAction>
        {isMine || isSaved ? (
          <CardLabel>{t(isMine ? "Ваш" : "У вас")}</CardLabel>
        ) : (
          <CardAction onTap={save}>{isSaving ? "…" : t("Себе")}</CardAction>
        )}
      </div>
      {isListOpen && (
        <TrackList
          tracks={tracks}
          token={token}
          canAdd={!isMine}
          added={added}
          onAdded={(id) => setAdded((last) => [...last, id])}
          currentId={currentId}
          isPlaying={isPlaying}
          onPlay={(index) => playFrom(heard, index)}
        />
      )}
    </CardShell>
  );
}
