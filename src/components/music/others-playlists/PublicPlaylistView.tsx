/*
 * Shows a contact's playlist, with ways to save it whole, add single tracks to one's own music or
 * report them. Title, cover and owner come from the record passed in and are there at once. The
 * request by id brings the tracks and the statistics, and until it is answered a note stands in
 * their place. The same loaded reply feeds both the rows and what the player is given to play.
 */
import { Flag } from "lucide-react";
import { useMemo, useState } from "react";
import { Avatar, IconButton } from "@/components/kit";
import { MusicPage } from "@/components/music/frame";
import { AddToMyMusic, PlaylistCover, PlaylistStats } from "@/components/music/playlists";
import { ReportSheet } from "@/components/people/report";
import { useT } from "@/platform/i18n";
import { api, useAsked } from "@/server/api";
import type { Playlist, Track } from "@/server/api/records";
import { playlistDisplayName } from "@/stores/music";
import { LoadingNote, MissingPlaylist, OwnerLine, SaveButton, TracksOfOther } from "./parts";

interface PublicPlaylistViewProps {
  /** The playlist's record from the contacts' list. */
  item: Playlist;
  /**
   * Both this and onLive are only passed on to MusicPage.
   */
  onBack: () => void;
  /** Called with the user's new copy of it. */
  onSaved: (copy: Playlist) => void;
  onLive?: () => void;
}

/** A playlist that one of the user's contacts has opened. */
export function PublicPlaylistView({ item, onBack, onSaved, onLive }: PublicPlaylistViewProps) {
  const t = useT();
  const { id, owner, cover_url } = item;
  const [asked] = useAsked(id, () => api.getPublicPlaylist(id));
  // Ids of the tracks added during this visit; it starts empty. Each addition makes a new Set,
  // because React would skip the redraw if it got the same one back.
  const [added, setAdded] = useState<ReadonlySet<string>>(new Set());
  // The track whose report sheet is open; null while there is none.
  const [reported, setReported] = useState<Track | null>(null);
  // null both while loading and when the playlist is missing, so asked.state must tell these two
  // apart.
  const loaded = asked.state === "ready" ? asked.value : null;
  // Keeps the same object while only `added` or `reported` change, and makes a new one when a new
  // reply comes. The source has no token, unlike that of a playlist opened by link: the id is what
  // this one was asked for by.
  const heard = useMemo(
    () => loaded && { tracks: loaded.tracks, source: { playlistId: id }, isMine: false },
    [loaded, id],
  );

  return (
    <MusicPage title={playlistDisplayName(item)} onBack={onBack} onLive={onLive}>
      {cover_url && (
        <PlaylistCover
          url={cover_url}
          className="mx-auto aspect-square w-44 max-w-full rounded-card text-primary"
        />
      )}
      <div className="flex items-center gap-3">
        <Avatar id={owner?.id} avatarUrl={owner?.avatar_url} className="size-9" />
        <OwnerLine name={owner?.username ?? ""} tracks={loaded?.tracks} />
        {loaded && <PlaylistStats {...loaded.playlist} id={id} own={false} />}
      </div>
      {asked.state === "loading" && <LoadingNote />}
      {asked.state === "missing" && <MissingPlaylist reason={t("Владелец закрыл его или удалил.")} />}
      {loaded && heard && (
        <>
          <SaveButton
            label={t("Сохранить плейлист себе")}
            save={() => api.savePublicPlaylist(id)}
            onSaved={onSaved}
          />
          <TracksOfOther
            playlist={loaded.playlist}
            heard={heard}
            buttons={(track) => (
              <>
                <AddToMyMusic
                  trackId={track.id}
                  isAdded={added.has(track.id)}
                  onAdded={() => setAdded((last) => new Set(last).add(track.id))}
                />
                <IconButton label={t("Пожаловаться на трек")} onClick={() => setReported(track)}>
                  <Flag size={17} />
                </IconButton>
              </>
            )}
          />
        </>
      )}
      {reported && (
        <ReportSheet
          target={{ type: "track", id: reported.id }}
          title={reported.title}
          onClose={() => setReported(null)}
        />
      )}
    </MusicPage>
  );
}
