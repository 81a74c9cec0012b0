import "./surroundings";

export {
  cycleRepeat,
  getPlaySource,
  type LiveHandlers,
  type PlayOptions,
  pausePlayback,
  playLive,
  playNext,
  playPrevious,
  playQueue,
  resumePlayback,
  seekLive,
  seekTo,
  setLiveHandlers,
  setOpenChat,
  setVoiceRate,
  setVolume,
  stopPlayer,
  togglePlayback,
  toggleShuffle,
} from "./controls";
export { addTrackToMyMusic } from "./my-music";
export {
  currentTrack,
  formatTime,
  getPlayerState,
  isCurrentTrack,
  type LiveInfo,
  type PlayerState,
  type PlayerTrack,
  type PlaySource,
  type RepeatMode,
  subscribePlayer,
  usePlayerSelector,
  usePlayerState,
} from "./state";
export { currentVoiceSpeed, setVoiceSpeed } from "./voice-speed";
