import { lazySheet } from "@/platform/lazy";

export { ChatWallpaper } from "./ChatWallpaper";

/** Sets and removes the wallpapers of a chat. */
export const ChatWallpaperSheet = lazySheet(() => import("./ChatWallpaperSheet"));
