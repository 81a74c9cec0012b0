/** Playlists as every screen and card plays them and adds to them. */
export {
  addToPlaylist,
  fileTitle,
  isOnlyHere,
  type PlaylistPickItem,
  toPlaylistPickItem,
} from "./adding";
export { readCachedTracks, writeCachedTracks } from "./cached-tracks";
export {
  dropListed,
  musicLists,
  openMusicLists,
  putPlaylist,
  refreshPlaylists,
  refreshPublicPlaylists,
  refreshStations,
} from "./lists";
export {
  type HeardPlaylist,
  notePlaylistPlayed,
  playFrom,
  playOn,
  resumeCandidate,
  startPlaylistQueue,
  tellPlaylistCounters,
  toPlayerTrack,
} from "./playlists";
export {
  applyStation,
  joinedStation,
  joinStation,
  leaveJoinedStation,
  setStationEndedHandler,
  useStation,
} from "./stations";
export {
  isOwnName,
  listenerCountText,
  playlistCountersText,
  playlistDisplayName,
  stationShareText,
  trackCountText,
} from "./texts";
export {
  clearFinishedUploads,
  enqueueTrackFiles,
  pickAndUploadNative,
  retryFailedUploads,
  type UploadItem,
  useUploadQueue,
} from "./uploads";
