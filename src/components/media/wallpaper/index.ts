import { lazySheet } from "@/platform/lazy";

export { ChatWallpaper, type ChatWallpaperProps } from "./ChatWallpaper";
export type { ChatWallpaperSheetProps } from "./ChatWallpaperSheet";

/** Sets and removes the wallpapers of a chat. */
export const ChatWallpaperSheet = lazySheet(() => import("./ChatWallpaperSheet"));
