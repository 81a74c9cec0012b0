import type { Chat, ChatWallpaperInfo } from "@/server/api/records";

/** What lies behind a chat for this user: the own wallpaper over the one for everybody, or none. */
export function resolveChatWallpaper(
  chat: Pick<Chat, "wallpaper" | "my_wallpaper"> | null | undefined,
): ChatWallpaperInfo | null {
  const own = chat?.my_wallpaper;
  if (own?.kind === "none") return null;
  const chosen = own?.url ? own : chat?.wallpaper;
  return chosen?.url ? chosen : null;
}
