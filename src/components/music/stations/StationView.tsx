/*
 * Shows one station and joins the listener to it on opening. The session in the music store is the
 * live source: while it belongs to this station its data feeds the page, otherwise the record
 * given on opening stands in. StationView owns what its parts share, namely the tracks added
 * during this visit and the track being reported, and hands them down with callbacks. The owner's
 * controls appear only where the station's record allows control.
 */
import { Radio, Shuffle } from "lucide-react";
import { useEffect, useState } from "react";
import {
  Avatar,
  Button,
  classes,
  IconButton,
  MaskIcon,
  SettingsCard,
  SettingsLabel,
  SettingsRow,
} from "@/components/kit";
import { MusicPage } from "@/components/music/frame";
import { PlaylistCover } from "@/components/music/playlists";
import { ReportSheet } from "@/components/people/report";
import { ChatPickerSheet } from "@/components/sharing/chat-picker";
import { translateInContext, useT } from "@/platform/i18n";
import { shareStationLink, tellShared } from "@/platform/links";
import type { Station, Track } from "@/server/api/records";
import {
  joinedStation,
  joinStation,
  leaveJoinedStation,
  listenerCountText,
  playlistDisplayName,
  stationShareText,
  useStation,
} from "@/stores/music";
import { NowPlaying } from "./NowPlaying";
import { OwnerControls } from "./OwnerControls";
import { TrackActions } from "./TrackActions";

interface StationViewProps {
  /**
   * The record as it was when the view opened; it isn't refreshed here and serves as the fallback.
   */
  station: Station;
  onBack: () => void;
}

/** One station: what it plays, who listens, and for those who run it how it goes on. */
export function StationView({ station: opened, onBack }: StationViewProps) {
  const t = useT();
  const { id } = opened;
  const session = useStation();
  // The session may belong to another station, so its data and its joining flag count only when
  // the ids match.
  const isJoined = session.stationId === id;
  const data = isJoined ? session.data : null;
  // Before the first data and after leaving, the title, host and controls still have a record to
  // show.
  const station = data?.station ?? opened;
  // Kept by track id, so a track added from the queue is still marked when it goes on air. Each
  // change makes a new Set, because React skips a state that is the same object.
  const [added, setAdded] = useState<ReadonlySet<string>>(new Set());
  // Holds the whole track and not its id: the report sheet needs the title too, and the track may
  // have left the air while the sheet is open. Null closes it.
  const [reported, setReported] = useState<Track | null>(null);
  // only when the view opens: after leaving the station one would be joined to it again at once
  useEffect(() => {
    // Asks the store directly instead of reading the session above, which keeps the session out of
    // the effect's dependencies. A station that is already joined isn't joined again. There is no
    // cleanup, so unmounting alone doesn't end the session.
    if (joinedStation().stationId !== id) void joinStation(id);
  }, [id]);
  // Builds the same buttons for the track on air and for each queued one. A station without the
  // "mine" flag counts as somebody else's, which brings the report button.
  const actionsFor = (track: Track) => (
    <TrackActions
      track={track}
      isOwnStation={station.mine === true}
      isAdded={added.has(track.id)}
      onAdded={() => setAdded((last) => new Set(last).add(track.id))}
      onReport={() => setReported(track)}
    />
  );
  // Ends the session before going back. The back button in the header calls onBack alone, with no
  // leaving done here.
  const leave = () => {
    leaveJoinedStation();
    onBack();
  };

  // One track may stand in the queue twice, so its rows are keyed by id and start time together;
  // the id alone would give React two equal keys. The queue's section is drawn only if there is a
  // first entry. When the session isn't this station's, the track and the queue are missing, and
  // the button at the end offers to join instead of to leave.
  return (
    <MusicPage title={playlistDisplayName(station)} onBack={onBack} right={<HeaderEnd station={station} />}>
      <Host station={station} />
      <NowPlaying
        stationId={id}
        isPaused={station.paused === true}
        isJoining={isJoined && session.joining}
        track={data?.now?.track}
        isAdded={data?.now != null && added.has(data.now.track.id)}
        onAdded={(trackId) => setAdded((last) => new Set(last).add(trackId))}
        actions={data?.now && actionsFor(data.now.track)}
      />
      {station.can_control && (
        <OwnerControls station={station} isOnAir={data?.now != null} onStopped={onBack} />
      )}
      {data?.next?.[0] && (
        <section>
          <SettingsLabel>
            {t("Дальше в эфире")}
            {station.shuffle && <Shuffle size={14} role="img" aria-label={t("Вперемешку: вкл.")} />}
          </SettingsLabel>
          <SettingsCard>
            {data.next.map(({ track, started_at }) => (
              <SettingsRow
                key={`${track.id} ${started_at}`}
                label={track.title}
                hint={track.artist}
                trailing={actionsFor(track)}
              />
            ))}
          </SettingsCard>
        </section>
      )}
      <div className="grid gap-3">
        {isJoined ? (
          <Button variant="secondary" onClick={leave}>
            {t("Выйти из эфира")}
          </Button>
        ) : (
          <Button onClick={() => void joinStation(id)}>{t("Слушать")}</Button>
        )}
        <p className="px-4 text-center text-small text-muted-foreground">
          {t(
            "Все слушают эфир одновременно: перемотки нет, трек меняется у всех разом. Понравившееся забирайте себе — а потом запускайте свой эфир из любого плейлиста.",
          )}
        </p>
      </div>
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

/**
 * The name and id feed both ways of sharing: the text for a chat and the link for outside.
 */
function HeaderEnd({ station }: { station: Station }) {
  const t = useT();
  const { id, paused } = station;
  const name = playlistDisplayName(station);
  const [isSharing, setSharing] = useState(false);
  const shareOutside = async () => {
    // The picker closes first, so it doesn't lie under whatever the outside sharing opens; the
    // outcome is told once that has ended.
    setSharing(false);
    tellShared(await shareStationLink(name, id));
  };
  return (
    <span className="flex shrink-0 items-center gap-1">
      <IconButton label={t("Поделиться эфиром")} onClick={() => setSharing(true)} className="size-9">
        <MaskIcon name="share" size={[15, 17]} />
      </IconButton>
      <span
        className={classes(
          "flex items-center gap-1 rounded-pill px-2.5 py-1 text-small font-semibold whitespace-nowrap",
          paused ? "bg-surface-4 text-foreground" : "bg-destructive text-destructive-foreground",
        )}
      >
        <Radio aria-hidden size={14} />
        {paused ? t("Пауза") : translateInContext("music", "Эфир")}
      </span>
      <ChatPickerSheet
        open={isSharing}
        title={t("Поделиться эфиром")}
        text={stationShareText(name, id)}
        onClose={() => setSharing(false)}
        onShareOutside={shareOutside}
      />
    </span>
  );
}

/** Who runs it, and who listens. */
function Host({
  station: { cover_url, channel, owner, listeners, listeners_preview = [] },
}: {
  station: Station;
}) {
  // A channel goes before its owner, for the picture as for the name below. The station's own
  // cover, if there is one, replaces either picture.
  const who = channel ?? owner;
  return (
    <div className="flex flex-wrap items-center gap-3">
      {cover_url ? (
        <PlaylistCover url={cover_url} className="size-14 rounded-[16px] text-primary" />
      ) : (
        <Avatar id={who.id} avatarUrl={who.avatar_url} className="size-14" />
      )}
      <span className="min-w-0 flex-[1_1_6.5rem]">
        <b className="block truncate text-body font-semibold">{channel?.name ?? owner.username}</b>
        <span className="text-small text-muted-foreground">{listenerCountText(listeners)}</span>
      </span>
      <span aria-hidden className="flex -space-x-2">
        {listeners_preview.map(({ id, avatar_url }) => (
          <Avatar key={id} id={id} avatarUrl={avatar_url} className="size-8 ring-2 ring-background" />
        ))}
      </span>
    </div>
  );
}
