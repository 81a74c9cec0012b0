import { listen } from "@/platform/cleanup";
import { on } from "@/platform/events";
import { currentTrack, getPlayerState, type PlayerState, subscribePlayer } from "./state";

/** What the system's buttons and other media do to the player. */
interface Controls {
  togglePlayback: () => Promise<void>;
  playNext: () => Promise<void>;
  playPrevious: () => Promise<void>;
  silence: () => void;
}

/** Who plays, as the system shows it: a station names itself beside the artist. */
export const artistLine = (artist: string | undefined, live: PlayerState["live"]): string =>
  live ? `${artist ? `${artist} · ` : ""}📻 ${live.name}` : artist || "OVK";

/** Lock screen, media keys, the desktop's media overlay. */
function updateMediaSession({ togglePlayback, playNext, playPrevious }: Controls): void {
  const track = currentTrack();
  const { live, playing } = getPlayerState();
  if (!track || !navigator.mediaSession) return;
  try {
    const session = navigator.mediaSession;
    session.metadata = new MediaMetadata({ title: track.title, artist: artistLine(track.artist, live) });
    session.playbackState = playing ? "playing" : "paused";
    session.setActionHandler("play", togglePlayback);
    session.setActionHandler("pause", togglePlayback);
    // without a handler the system shows no button
    session.setActionHandler("nexttrack", live ? null : playNext);
    session.setActionHandler("previoustrack", live ? null : () => playPrevious());
  } catch {
    // an older browser lacks an action: the client's own buttons do
  }
}

function watchMediaSession(controls: Controls): void {
  let told: unknown[] = [];
  subscribePlayer(() => {
    const { live, playing } = getPlayerState();
    const tells = [currentTrack(), live?.name, playing];
    // the time alone changes several times a second
    if (tells.every((value, at) => value === told[at])) return;
    told = tells;
    updateMediaSession(controls);
  });
}

/** Pauses the music when a video with sound starts. Video of a call has a `srcObject`, and doesn't count. */
function yieldToVideos({ togglePlayback }: Controls): void {
  listen(
    document,
    "play",
    ({ target }) => {
      const isHeard = target instanceof HTMLVideoElement && !target.muted && !target.srcObject;
      if (isHeard && getPlayerState().playing) void togglePlayback();
    },
    // it doesn't bubble
    { capture: true },
  );
}

/** For as long as the client runs. */
export function watchSurroundings(controls: Controls): void {
  if (typeof document === "undefined") return;
  watchMediaSession(controls);
  yieldToVideos(controls);
  // when one rings, too; the music doesn't start again by itself
  on("velk:call-begins", controls.silence);
}
