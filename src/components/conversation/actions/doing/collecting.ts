import type { WindowState } from "@/components/conversation/state";
import { openPlaylistPicker } from "@/components/music/playlists";
import { fileTitle } from "@/stores/music";
import { isTrack } from "../menu/entries";
import { albumOf, rowsInOrder } from "./reading";

/** Asks which playlist the sound files among these messages go to. */
export function addToPlaylist(state: WindowState, keys: Iterable<string>): void {
  const tracks = rowsInOrder(state, keys).filter(isTrack);
  openPlaylistPicker(
    tracks.map(({ id, file_name }) => ({ key: id, message: id, title: fileTitle(file_name) })),
  );
}

/** The same for the whole album that the message belongs to. */
export const addAlbumToPlaylist = (state: WindowState, key: string): void =>
  addToPlaylist(
    state,
    albumOf(state, key).map(({ _key }) => _key),
  );
