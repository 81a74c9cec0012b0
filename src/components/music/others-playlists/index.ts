/** Playlists of other people: those that contacts opened, and those that one has a link to. */
import { lazyScreen } from "@/components/kit";

export { PublicPlaylistView } from "./PublicPlaylistView";

/** The page /pl/:token. */
export const SharedPlaylist = lazyScreen(() => import("./SharedPlaylist"));
