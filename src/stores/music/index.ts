/** Playlists as every screen and card plays them and adds to them. */
export {
  addToPlaylist,
  fileTitle,
  isOnlyHere,
  type PlaylistPickItem,
  toPlaylistPickItem,
} from "./adding";
export {
  notePlaylistPlayed,
  playlistDisplayName,
  resumeCandidate,
  startPlaylistQueue,
  tellPlaylistCounters,
  toPlayerTrack,
} from "./playlists";
