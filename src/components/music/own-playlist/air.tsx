/** Going on air with a playlist. */
import { Radio } from "lucide-react";
import { useEffect, useState } from "react";
import { Avatar, askConfirm, Button, Sheet, useIsHere } from "@/components/kit";
import { useT } from "@/platform/i18n";
import { useStore } from "@/platform/store";
import { toast, toastFailure } from "@/platform/toast";
import { api } from "@/server/api";
import type { Playlist, Station, StationChannel } from "@/server/api/records";
import {
  joinStation,
  listenerCountText,
  musicLists,
  playlistDisplayName,
  refreshStations,
} from "@/stores/music";

interface AirButtonProps {
  playlist: Playlist;
  /** Shows the station in place of the playlist. */
  onStation: (station: Station) => void;
}

/** Opens the station that plays the playlist, or starts one. */
export function AirButton({ playlist, onStation }: AirButtonProps) {
  const t = useT();
  // Undefined or null stations are tolerated below by optional chaining; the button then simply
  // offers to start one.
  const stations = useStore(musicLists, (lists) => lists.stations);
  const channels = useStore(musicLists, (lists) => lists.channels);
  const [isAsking, setAsking] = useState(false);
  const [isBusy, setBusy] = useState(false);
  const isHere = useIsHere();
  // loads the user's channels, which can go on air too, and the stations that are running
  useEffect(() => {
    // An empty array of channels counts as loaded, so a user without channels causes no new
    // request at each visit.
    if (!musicLists.get().channels) void refreshStations();
  }, []);

  // Without `channelId` the station is the user's own; with it, the channel's. The sheet closes
  // first, so the question below doesn't lie over it.
  const startStationFromPlaylist = async (channelId?: string) => {
    setAsking(false);
    // Finds what the new station would replace, which is per owner: for channel `c1` only the
    // user's station on `c1` counts, and for the user only one without a channel.
    const running = stations?.find(
      ({ mine, channel }) => mine && (channelId ? channel?.id === channelId : !channel),
    );
    // The question is asked just when that owner is playing a different playlist. A refusal
    // returns before the busy state is set, so the button stays usable.
    if (running && running.playlist_id !== playlist.id) {
      const question = t("Сейчас в эфире «{now}». Поставить вместо него «{name}»?", {
        now: playlistDisplayName(running),
        name: playlistDisplayName(playlist),
      });
      if (!(await askConfirm(question, { ok: t("Поставить"), danger: false }))) return;
    }
    setBusy(true);
    try {
      const payload = await api.startStation(playlist.id, channelId);
      toast.success(t("Эфир запущен"));
      void refreshStations();
      // The start's answer is passed along with the id. Neither joining nor refreshing is awaited,
      // so the station can open at once.
      void joinStation(payload.station.id, payload);
      // If the user has left meanwhile, the station is still joined, but the screen they are on
      // isn't replaced.
      if (isHere.current) onStation(payload.station);
    } catch (error) {
      toastFailure(error, "Не получилось");
      // Cleared on failure alone, to allow another try; after success the station takes the
      // playlist's place.
      setBusy(false);
    }
  };

  // Matches a station of any owner the user runs, channels included. This button opens it and
  // starts nothing.
  const own = stations?.find(({ mine, playlist_id }) => mine && playlist_id === playlist.id);
  if (own) {
    return (
      <Button variant="destructive" onClick={() => onStation(own)}>
        <Radio aria-hidden size={17} />
        {`${t("В эфире")} · ${listenerCountText(own.listeners)}`}
      </Button>
    );
  }
  // The button waits while channels are null. With some channels it asks for the owner; with an
  // empty list it starts the user's own station directly.
  return (
    <>
      <Button
        variant="secondary"
        busy={isBusy}
        disabled={channels === null}
        onClick={() => (channels?.length ? setAsking(true) : startStationFromPlaylist())}
      >
        <Radio aria-hidden size={17} />
        {t("Запустить эфир")}
      </Button>
      {isAsking && (
        <StationOwnerSheet
          channels={channels ?? []}
          onChoose={startStationFromPlaylist}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  );
}

interface StationOwnerSheetProps {
  channels: readonly StationChannel[];
  /** Without a channel it is the user's own station. */
  onChoose: (channelId?: string) => void;
  onClose: () => void;
}

/**
 * The first button wraps `onChoose` in a function so that the click event isn't taken for a
 * channel id.
 */
function StationOwnerSheet({ channels, onChoose, onClose }: StationOwnerSheetProps) {
  const t = useT();
  return (
    <Sheet title={t("От чьего имени эфир?")} onClose={onClose}>
      <p className="text-small text-muted-foreground">
        {t("Свой эфир видят собеседники по личке, эфир канала — его подписчики.")}
      </p>
      <div className="-mx-2 grid grid-cols-[minmax(0,1fr)] gap-0.5">
        <button type="button" onClick={() => onChoose()} className={ROW}>
          <span className="grid size-10 shrink-0 place-items-center rounded-avatar bg-accent text-accent-foreground">
            <Radio aria-hidden size={18} />
          </span>
          {t("От себя")}
        </button>
        {channels.map(({ id, name, avatar_url }) => (
          <button key={id} type="button" onClick={() => onChoose(id)} className={ROW}>
            <Avatar id={id} avatarUrl={avatar_url} className="size-10" />
            <span className="min-w-0 truncate">{name}</span>
          </button>
        ))}
      </div>
    </Sheet>
  );
}

/**
 * Declared after its use, which works because the component reads it when rendering, once the
 * module has been evaluated.
 */
const ROW =
  "press flex min-h-13 w-full items-center gap-3 rounded-[14px] px-2 py-1.5 text-left text-row font-medium hover:bg-surface-3";
