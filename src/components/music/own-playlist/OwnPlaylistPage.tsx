import { useEffect, useEffectEvent, useState } from "react";
import { Card } from "@/components/kit";
import { MusicPage } from "@/components/music/frame";
import {
  PlaylistCover,
  PlaylistStats,
  ResumeButton,
  TrackRow,
  TrackRows,
} from "@/components/music/playlists";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast } from "@/platform/toast";
import type { Playlist, Track } from "@/server/api/records";
import { playFrom, playlistDisplayName, resumeCandidate } from "@/stores/music";
import { currentTrack, getPlaySource, usePlayerSelector } from "@/stores/player";
import { OpenPlaylist } from "./OpenPlaylist";

export interface OwnPlaylistPageProps {
  /** As the list knows it. */
  playlist: Playlist;
  onBack: () => void;
  onLive?: () => void;
}

/** One of the user's own playlists. */
export function OwnPlaylistPage({ playlist: listed, onBack, onLive }: OwnPlaylistPageProps) {
  const t = useT();
  const [page] = useState(() => new OpenPlaylist(listed));
  const { playlist, tracks } = useStore(page.state);
  const close = useEffectEvent(onBack);
  useEffect(() => {
    let isOpen = true;
    const unfollow = page.follow();
    void page.load().then((isThere) => {
      if (isThere || !isOpen) return;
      toast.error(t("Не удалось открыть плейлист"));
      close();
    });
    return () => {
      isOpen = false;
      unfollow();
    };
  }, [page, t]);

  return (
    <MusicPage title={playlistDisplayName(playlist)} onBack={onBack} onLive={onLive}>
      {tracks === null && (
        <p role="status" className="py-12 text-center text-row text-muted-foreground">
          {t("Загрузка…")}
        </p>
      )}
      {tracks?.length === 0 && (
        <Card className="p-5 text-center text-row text-muted-foreground">
          {t(
            "Пусто. Загрузите свои треки кнопкой ниже или добавьте музыку из переписки: нажмите «+» у аудиофайла.",
          )}
        </Card>
      )}
      {tracks && tracks.length > 0 && <Filled page={page} playlist={playlist} tracks={tracks} />}
    </MusicPage>
  );
}

interface FilledProps {
  page: OpenPlaylist;
  playlist: Playlist;
  tracks: readonly Track[];
}

function Filled({ page, playlist, tracks }: FilledProps) {
  const { cover_url, is_default, is_public, share_token, plays, likes } = playlist;
  const hasListeners = Boolean(is_public || share_token || plays || likes);
  return (
    <>
      {cover_url && (
        <PlaylistCover
          url={cover_url}
          isDefault={is_default}
          className="mx-auto size-44 rounded-card text-primary"
        />
      )}
      {hasListeners && (
        <div className="flex justify-center text-muted-foreground">
          <PlaylistStats {...playlist} own />
        </div>
      )}
      <Resume page={page} playlist={playlist} tracks={tracks} />
      <TrackRows tracks={tracks}>
        {(track, index) => (
          <TrackRow
            key={track.id}
            track={track}
            hint={track.artist}
            onPlay={() => playFrom({ tracks, source: { playlistId: page.id }, isMine: true }, index)}
          />
        )}
      </TrackRows>
    </>
  );
}

function Resume({ page, playlist, tracks }: FilledProps) {
  const { id, resume } = playlist;
  // asks again when this playlist begins to play, and when it no longer does
  usePlayerSelector((state) => currentTrack(state) !== null && getPlaySource()?.playlistId === id);
  const track = resumeCandidate(tracks, id, resume);
  if (!track || !resume) return null;
  return <ResumeButton track={track} position={resume.position} onClick={() => void page.goOn()} />;
}
