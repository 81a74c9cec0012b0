/*
 * Draws the page of one playlist from the state of an `OpenPlaylist` object, which is made from
 * the list's record so that the title and actions can show before the tracks arrive. Tracks that
 * are null mean loading, an empty array brings a hint, and a filled one brings the cover, resume
 * button, air button and rows. A single `open` value decides what lies over the page; the children
 * set it through `onOpen`. Changes go through the page object, and those that concern the list of
 * playlists are passed on to the music store too.
 */
import { Globe, Pencil, Send, Trash2, X } from "lucide-react";
import { memo, useEffect, useEffectEvent, useState } from "react";
import { askConfirm, Card, classes, IconButton, MaskIcon, useBusy, useIsHere } from "@/components/kit";
import { PlaylistEditor } from "@/components/music/editor";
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
import { api } from "@/server/api";
import type { Playlist, Station, Track } from "@/server/api/records";
import {
  dropListed,
  playFrom,
  playlistDisplayName,
  putPlaylist,
  refreshPlaylists,
  resumeCandidate,
} from "@/stores/music";
import { usePlayerSelector } from "@/stores/player";
import { AirButton } from "./air";
import { OpenPlaylist } from "./OpenPlaylist";
import { PlaylistShareSheet, SendPlaylistSheet, SendTrackSheet } from "./sending";
import { Uploading } from "./Uploading";

interface OwnPlaylistPageProps {
  /** The playlist's record from the list. */
  playlist: Playlist;
  /**
   * Besides the back button, a failed first load and a finished deletion call this.
   */
  onBack: () => void;
  /** Shows a station in place of the playlist. */
  onStation: (station: Station) => void;
  onLive?: () => void;
}

/** What is open over the page. */
type Open = "editor" | "share" | "send" | { track: Track } | null;

/** One of the user's own playlists. */
export function OwnPlaylistPage({ playlist: listed, onBack, onStation, onLive }: OwnPlaylistPageProps) {
  const t = useT();
  // The initializer runs once per mount, so a later `playlist` prop is ignored. Showing another
  // playlist needs a remount, for instance by a changed key.
  const [page] = useState(() => new OpenPlaylist(listed));
  // From here on `playlist` is the page's own copy, not the prop, which is why the prop is renamed
  // to `listed`.
  const { playlist, tracks } = useStore(page.state);
  // One value instead of several flags keeps two sheets from being open together. The track
  // travels inside it, so the sheet for sending knows its subject.
  const [open, setOpen] = useState<Open>(null);
  const close = () => setOpen(null);
  // An effect event calls the newest `onBack` without being a dependency; otherwise a parent that
  // passes a new function at each render would restart the following and loading below.
  const leave = useEffectEvent(onBack);
  useEffect(() => {
    // Cleared by the cleanup, so an answer that comes after the user has left neither shows an
    // error nor navigates a second time.
    let isHere = true;
    const unfollow = page.follow();
    void page.load().then((isThere) => {
      if (isThere || !isHere) return;
      toast.error(t("Не удалось открыть плейлист"));
      leave();
    });
    return () => {
      isHere = false;
      unfollow();
    };
  }, [page, t]);

  return (
    <>
      <MusicPage
        title={playlistDisplayName(playlist)}
        onBack={onBack}
        isCrowded
        right={
          <Actions
            page={page}
            playlist={playlist}
            isLoaded={tracks !== null}
            onOpen={setOpen}
            onDeleted={onBack}
          />
        }
        onLive={onLive}
      >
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
        {tracks && tracks.length > 0 && (
          <Filled page={page} playlist={playlist} tracks={tracks} onOpen={setOpen} onStation={onStation} />
        )}
        {tracks && <Uploading playlistId={page.id} />}
        <Openness playlist={playlist} />
      </MusicPage>
      {open === "editor" && tracks && (
        <PlaylistEditor
          playlist={playlist}
          tracks={tracks}
          title={playlistDisplayName(playlist)}
          onCover={(cover_url) => {
            // The cover is applied as soon as the editor reports it, without waiting for `onDone`
            // and without closing the editor.
            page.change({ cover_url });
            void refreshPlaylists();
          }}
          onDone={(saved, kept) => {
            close();
            // The saved record goes both to this page's object and to the music store, because the
            // page draws from its own state and would not follow the list by itself.
            page.take(saved, kept);
            putPlaylist(saved);
            void refreshPlaylists();
          }}
          onCancel={(hasSaved) => {
            close();
            // Something may have been saved before the cancelling, and then the tracks are asked
            // for again. Unlike the first load, a failure here doesn't leave the page, as the
            // result isn't looked at.
            if (hasSaved) void page.load();
          }}
          onClose={close}
        />
      )}
      {open === "share" && (
        <PlaylistShareSheet page={page} playlist={playlist} onSend={() => setOpen("send")} onClose={close} />
      )}
      {open === "send" && <SendPlaylistSheet page={page} playlist={playlist} onClose={close} />}
      {typeof open === "object" && open && <SendTrackSheet track={open.track} onClose={close} />}
    </>
  );
}

interface ActionsProps {
  page: OpenPlaylist;
  playlist: Playlist;
  /**
   * True once tracks are there, even an empty array; until then the editor can't be opened, since
   * it needs them.
   */
  isLoaded: boolean;
  onOpen: (open: Open) => void;
  onDeleted: () => void;
}

/**
 * The hover colour repeats the normal one, so a switched-on button keeps its look under the
 * pointer.
 */
const ON = "bg-accent text-accent-foreground hover:bg-accent";

/**
 * The default playlist gets no delete button. Sharing and editing merely report through `onOpen`,
 * while publicity and deletion act from here.
 */
function Actions({ page, playlist, isLoaded, onOpen, onDeleted }: ActionsProps) {
  const t = useT();
  const { is_public, is_default, share_token } = playlist;
  const isHere = useIsHere();
  const [isRemoving, run] = useBusy();
  // The busy state covers the request but not the question before it. A failed request throws
  // before `dropListed`, so the playlist stays listed.
  const remove = async () => {
    const name = playlistDisplayName(playlist);
    if (!(await askConfirm(t("Удалить плейлист «{name}»? Сама музыка в переписке останется.", { name }))))
      return;
    await run(async () => {
      await api.deletePlaylist(page.id);
      dropListed(page.id);
      // The user may have left while the server was answering; going back then would move them
      // from some other screen, so the list is refreshed instead.
      if (isHere.current) onDeleted();
      else void refreshPlaylists();
    });
  };
  const look = (isOn?: boolean) => classes("size-9", isOn && ON);
  return (
    <span className="flex shrink-0 gap-0.5">
      <IconButton
        label={t(is_public ? "Сделать плейлист личным" : "Открыть плейлист собеседникам")}
        aria-pressed={is_public === true}
        onClick={() => void page.togglePlaylistPublic()}
        className={look(is_public)}
      >
        <Globe size={18} />
      </IconButton>
      <IconButton
        label={t("Поделиться плейлистом")}
        aria-pressed={Boolean(share_token)}
        onClick={() => onOpen("share")}
        className={look(Boolean(share_token))}
      >
        <MaskIcon name="share" size={[15, 17]} />
      </IconButton>
      <IconButton
        label={t("Изменить плейлист")}
        disabled={!isLoaded}
        onClick={() => onOpen("editor")}
        className={look()}
      >
        <Pencil size={17} />
      </IconButton>
      {!is_default && (
        <IconButton label={t("Удалить плейлист")} disabled={isRemoving} onClick={remove} className={look()}>
          <Trash2 size={18} />
        </IconButton>
      )}
    </span>
  );
}

interface FilledProps {
  page: OpenPlaylist;
  playlist: Playlist;
  tracks: readonly Track[];
  onOpen: (open: Open) => void;
  onStation: (station: Station) => void;
}

/** A reference to a file that was sent in a conversation. */
const isMessageMediaPath = (reference: string): boolean => /^(s3:\/\/|\/media\/)messages\//.test(reference);

function Filled({ page, playlist, tracks, onOpen, onStation }: FilledProps) {
  const { cover_url, is_default, is_public, share_token, plays, likes } = playlist;
  // Counts outlive openness: a playlist closed again with 12 plays still shows its stats, while a
  // private one with no plays or likes shows none.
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
      <AirButton playlist={playlist} onStation={onStation} />
      <Rows page={page} tracks={tracks} onOpen={onOpen} />
    </>
  );
}

/** A memo: the place changes while one listens, and hundreds of rows needn't be drawn for it. */
const Rows = memo(function Rows({ page, tracks, onOpen }: Pick<FilledProps, "page" | "tracks" | "onOpen">) {
  // The memo holds as long as the props keep their identity: `page` and `setOpen` are stable, but
  // an inline function for `onOpen` would redraw the rows each time.
  const t = useT();
  // The artist wins. Without one, a track that has no `source` but a path such as
  // `/media/messages/1.mp3` gets the note about the deleted message; `/media/music/1.mp3` gets no
  // hint.
  const hintOf = ({ artist, source, file_url }: Track) =>
    artist || (!source && isMessageMediaPath(file_url) && t("Сообщение удалено, музыка осталась"));
  return (
    <TrackRows tracks={tracks}>
      {(track, index) => (
        <TrackRow
          key={track.id}
          track={track}
          hint={hintOf(track)}
          onPlay={() => playFrom({ tracks, source: { playlistId: page.id }, isMine: true }, index)}
        >
          <IconButton label={t("Отправить в чат")} onClick={() => onOpen({ track })} className="size-9">
            <Send size={16} />
          </IconButton>
          <IconButton
            label={t("Убрать из плейлиста")}
            onClick={() => void page.removeTrack(track)}
            className="size-9"
          >
            <X size={18} />
          </IconButton>
        </TrackRow>
      )}
    </TrackRows>
  );
});

/**
 * Being a component of its own, it keeps the player subscription away from the rows.
 */
function Resume({ page, playlist, tracks }: Pick<FilledProps, "page" | "playlist" | "tracks">) {
  const { id, resume } = playlist;
  const track = usePlayerSelector(() => resumeCandidate(tracks, id, resume));
  if (!track || !resume) return null;
  // The position is for display; `goOn` takes no argument and finds the place to play from by
  // itself.
  return <ResumeButton track={track} position={resume.position} onClick={() => void page.goOn()} />;
}

/** Who else can hear the playlist. */
function Openness({ playlist: { is_public, share_token } }: { playlist: Playlist }) {
  const t = useT();
  // The two ways of opening are independent, so both lines can show. A private playlist without a
  // link leaves an empty array, which draws nothing.
  const lines = [
    is_public &&
      t(
        "Плейлист видят ваши собеседники по личной переписке: могут слушать и сохранить себе. Нажмите значок глобуса, чтобы закрыть.",
      ),
    share_token &&
      t(
        "Плейлист открыт по ссылке: его слушают и сохраняют все, у кого она есть, — в том числе карточкой в сообщениях и постах. Закрыть ссылку — в «Поделиться».",
      ),
  ].filter(Boolean);
  return lines.map((line) => (
    <p key={line as string} className="px-4 text-small text-muted-foreground">
      {line}
    </p>
  ));
}
