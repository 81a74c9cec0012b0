/** Playlists as every screen and card plays them. Loading this also keeps the listener's place in them. */
import "./progress";

export {
  notePlaylistPlayed,
  playlistDisplayName,
  startPlaylistQueue,
  tellPlaylistCounters,
  toPlayerTrack,
} from "./playlists";
