/** Changes one of the user's playlists: its name, cover and order, what is in it and how that is called. */
import { lazySheet } from "@/platform/lazy";

export const PlaylistEditor = lazySheet(() => import("./PlaylistEditor"));
