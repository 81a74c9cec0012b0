/** What lies behind the messages of a chat. */
export interface ChatWallpaperInfo {
  /** "none" only as a member's own: the chat's wallpaper is hidden for them. */
  kind: "image" | "video" | "none";
  url?: string;
  /** Still frame of a video. */
  poster?: string | null;
  /** Moving picture of a video, for phones that won't start one by themselves. */
  anim?: string | null;
}
