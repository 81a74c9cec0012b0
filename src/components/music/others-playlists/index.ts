/** Playlists of other people: those that contacts opened, and those that one has a link to. */
import { lazy } from "react";

export { PublicPlaylistView } from "./PublicPlaylistView";

/** The page /pl/:token. */
export const SharedPlaylist = lazy(() => import("./SharedPlaylist"));
