/*
 * Holds what the two pages for other people's playlists have in common: the owner's line, the
 * notes for loading and absence, the save button and the track list. The pages fetch the playlist
 * and pass it in; these parts draw it and start playback through the music store. SaveButton gets
 * the request itself as a function, since one page saves by id and the other by token.
 */
import type { ReactNode } from "react";
import { Button, Card, useBusy, useIsHere } from "@/components/kit";
import { ResumeButton, TrackRow, TrackRows, useResume } from "@/components/music/playlists";
import { useT } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import type { Playlist, Track } from "@/server/api/records";
import {
  type HeardPlaylist,
  playFrom,
  playlistDisplayName,
  playOn,
  refreshPlaylists,
  resumeCandidate,
  trackCountText,
} from "@/stores/music";
import { usePlayerSelector } from "@/stores/player";

interface OwnerLineProps {
  name: string;
  /** Missing until they are loaded. */
  tracks?: readonly Track[];
}

/**
 * Without tracks the count is left out, while an empty list still counts as loaded and gets one.
 */
export function OwnerLine({ name, tracks }: OwnerLineProps) {
  const t = useT();
  // The text is cut at its placeholder so that the name can be set in bold wherever a translation
  // puts it. "Плейлист {owner}" gives "Плейлист " before the name and "" after it.
  const [before, after] = t("Плейлист {owner}").split("{owner}");
  return (
    <span className="min-w-0 flex-1 text-row text-muted-foreground [overflow-wrap:anywhere]">
      {before}
      <b className="font-semibold text-foreground">{name}</b>
      {after}
      {tracks && ` · ${trackCountText(tracks.length)}`}
    </span>
  );
}

export function LoadingNote() {
  const t = useT();
  return (
    <p role="status" className="py-12 text-center text-row text-muted-foreground">
      {t("Загрузка…")}
    </p>
  );
}

/** `reason` says what may have happened to the playlist. */
export function MissingPlaylist({ reason }: { reason: string }) {
  const t = useT();
  return (
    <Card className="grid gap-1 p-6 text-center">
      <p className="text-body font-semibold">{t("Плейлиста нет")}</p>
      <p className="text-row text-muted-foreground">{reason}</p>
    </Card>
  );
}

interface SaveButtonProps {
  label: string;
  /** Makes the user's own copy. */
  save: () => Promise<Playlist>;
  /**
   * Called only if the button is still on the page when the copy arrives.
   */
  onSaved: (copy: Playlist) => void;
}

export function SaveButton({ label, save, onSaved }: SaveButtonProps) {
  const t = useT();
  const [isSaving, run] = useBusy();
  const isHere = useIsHere();
  // A failed save throws at the first line, so neither the message nor onSaved follows. The
  // message comes before the check, and so also reaches a user who has moved on. In that case
  // onSaved is skipped, as it could pull the user away from another page, and the lists are
  // refreshed instead.
  const keep = async () => {
    const copy = await save();
    toast.success(t("Плейлист «{name}» у вас", { name: playlistDisplayName(copy) }));
    if (isHere.current) onSaved(copy);
    else void refreshPlaylists();
  };
  return (
    <Button disabled={isSaving} onClick={() => void run(keep)}>
      {isSaving ? t("Сохраняю…") : label}
    </Button>
  );
}

interface TracksOfOtherProps {
  playlist: Playlist;
  /**
   * Its tracks are both the rows shown and the queue that a press plays from.
   */
  heard: HeardPlaylist;
  /** A row's own buttons. */
  buttons?: (track: Track) => ReactNode;
}

/** The way to go on, and the rows. */
export function TracksOfOther({ playlist, heard, buttons }: TracksOfOtherProps) {
  const t = useT();
  const { tracks } = heard;
  // Ends before Resume, so an empty playlist offers nothing to go on with.
  if (tracks.length === 0) {
    return <p className="py-12 text-center text-row text-muted-foreground">{t("Плейлист пуст.")}</p>;
  }
  // The row's index is handed to playFrom as a place in heard.tracks. Sorting or filtering only
  // the rows would start the wrong track.
  return (
    <>
      <Resume playlist={playlist} heard={heard} />
      <TrackRows tracks={tracks}>
        {(track, index) => (
          <TrackRow key={track.id} track={track} hint={track.artist} onPlay={() => playFrom(heard, index)}>
            {buttons?.(track)}
          </TrackRow>
        )}
      </TrackRows>
    </>
  );
}

/** A component of its own: the place changes while one listens, and the rows needn't be drawn for it. */
function Resume({ playlist, heard }: Pick<TracksOfOtherProps, "playlist" | "heard">) {
  const resume = useResume(playlist);
  // The selector takes nothing from the state it is given; it is there so that resumeCandidate is
  // asked again when the player changes.
  const next = usePlayerSelector(() => resumeCandidate(heard.tracks, playlist.id, resume));
  // Without a saved place there is no position to show, and without a candidate no track to go on
  // with.
  if (!next || !resume) return null;
  return <ResumeButton track={next} position={resume.position} onClick={() => playOn(heard, resume)} />;
}
