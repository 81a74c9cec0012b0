/** The player beyond the client's own window: the desktop shell's small one, and a phone's notification. */
import { desktopBridge, isAndroid, type MediaPlaybackUpdate, phonePlugin } from "@/platform/host";
import { appLog } from "@/platform/log";
import { currentTrack, getPlayerState, subscribePlayer } from "./state";
import { artistLine } from "./surroundings";

interface Controls {
  togglePlayback: () => Promise<void>;
  playNext: () => Promise<void>;
  playPrevious: () => Promise<void>;
  stopPlayer: () => void;
  seekTo: (seconds: number) => void;
}

/** The shell shows whole seconds: it needn't be told more often. */
const TELL_TIME_MS = 1000;

function followInShell({ togglePlayback, playNext, playPrevious, stopPlayer }: Controls): void {
  const shell = desktopBridge();
  if (!shell?.playerState || !shell.onPlayerCmd) return;
  const { playerState } = shell;
  let told = "";
  let toldTimes = "";
  let toldAt = 0;
  const tell = () => {
    const { live, playing, time, duration } = getPlayerState();
    const track = currentTrack();
    const summary = {
      hasTrack: track !== null,
      title: track?.title ?? "",
      artist: live ? `📻 ${live.name}` : (track?.artist ?? ""),
      playing,
      live: live !== null,
    };
    const text = JSON.stringify(summary);
    const times = `${time} ${duration}`;
    const isNew = text !== told;
    // nothing that the shell shows has changed, but for instance the volume
    if (!isNew && (!track || times === toldTimes || Date.now() - toldAt < TELL_TIME_MS)) return;
    told = text;
    toldTimes = times;
    toldAt = Date.now();
    playerState(isNew ? { ...summary, time, duration } : { time, duration });
  };
  subscribePlayer(tell);
  tell(); // the shell's window may still name what the last page played
  const commands: Record<string, () => unknown> = {
    toggle: togglePlayback,
    next: playNext,
    prev: playPrevious,
    stop: stopPlayer,
  };
  shell.onPlayerCmd((command) => void (Object.hasOwn(commands, command) && commands[command]?.()));
}

/** The phone counts the seconds by itself. Only when it would be this far off was there a jump to tell. */
const JUMP_SECONDS = 3;

function followOnPhone({ togglePlayback, playNext, playPrevious, stopPlayer, seekTo }: Controls): void {
  const plugin = isAndroid() ? phonePlugin("MediaPlayback") : undefined;
  if (!plugin) return;
  let told: { key: string; at: number; position: number; playing: boolean } | null = null;
  const tell = () => {
    const { live, playing, queue, time, duration = 0 } = getPlayerState();
    const track = currentTrack();
    if (!track) {
      if (told) void plugin.stop().catch(() => {});
      told = null;
      return;
    }
    const update: MediaPlaybackUpdate = {
      title: track.title,
      artist: artistLine(track.artist, live),
      playing,
      live: live !== null,
      hasPrev: !live,
      hasNext: !live && queue.length > 1,
      duration,
      position: time,
    };
    const key = JSON.stringify([track.id, { ...update, duration: Math.round(duration), position: 0 }]);
    const expected = told && told.position + (told.playing ? (Date.now() - told.at) / 1000 : 0);
    if (told?.key === key && Math.abs(time - (expected ?? 0)) < JUMP_SECONDS) return;
    if (told?.playing !== playing) appLog.info(`media ${playing ? "play" : "pause"}${live ? " live" : ""}`);
    told = { key, at: Date.now(), position: time, playing };
    void plugin.update(update).catch(() => {});
  };
  // the notification may still name what the last page played
  void plugin.stop().catch(() => {});
  subscribePlayer(tell);
  const isPlaying = () => getPlayerState().playing;
  void plugin.addListener("command", ({ cmd, position }) => {
    appLog.info(`media cmd ${cmd}`);
    if (cmd === "play" && !isPlaying()) void togglePlayback();
    else if (cmd === "pause" && isPlaying()) void togglePlayback();
    else if (cmd === "next") void playNext();
    else if (cmd === "prev") void playPrevious();
    else if (cmd === "stop") stopPlayer();
    else if (cmd === "seek" && typeof position === "number") seekTo(position);
  });
}

/** For as long as the client runs, where its host has a place for the player. */
export function showOutside(controls: Controls): void {
  followInShell(controls);
  followOnPhone(controls);
}
