export {
  cycleRepeat,
  getPlaySource,
  hasFailed,
  type PlayOptions,
  pausePlayback,
  playLive,
  playNext,
  playPrevious,
  playQueue,
  readPosition,
  resumePlayback,
  seekLive,
  seekTo,
  setLiveHandlers,
  setLivePace,
  setOpenChat,
  setVoiceRate,
  setVolume,
  stopPlayer,
  togglePlayback,
  toggleShuffle,
} from "./controls";
export { startPlayerForHost } from "./hosts";
export { commentTrackId, isOfComment, musicTrackOf, voiceTrackOf } from "./messages";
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
  subscribePlayer,
  usePlayerSelector,
  usePlayerState,
} from "./state";
export { currentVoiceSpeed, setVoiceSpeed, useVoiceSpeed } from "./voice-speed";
