import { isIos } from "@/platform/host";
import type { Chat, ChatWallpaperInfo } from "@/server/api/records";
import { useSignedMedia } from "@/server/media";
import { useSetting } from "@/stores/settings";
import { resolveChatWallpaper } from "@/stores/wallpaper";
import { VideoWallpaper } from "./VideoWallpaper";

interface ChatWallpaperProps {
  /** The chat's record. */
  info: Pick<Chat, "wallpaper" | "my_wallpaper"> | null | undefined;
  /** False in windows that stay mounted out of sight: their video stands still. */
  isActive?: boolean;
}

/** What lies behind the messages. Its parent is "relative isolate"; whatever else that holds stands in front. */
export function ChatWallpaper({ info, isActive = true }: ChatWallpaperProps) {
  const wallpaper = resolveChatWallpaper(info);
  // the key is the file: while the next one's address is fetched, the last chat's picture must not stay
  return wallpaper && <Backdrop key={wallpaper.url} wallpaper={wallpaper} isActive={isActive} />;
}

function Backdrop({ wallpaper, isActive }: { wallpaper: ChatWallpaperInfo; isActive: boolean }) {
  const isAnimated = useSetting("wallpaper_anim");
  const file = useSignedMedia(wallpaper.url);
  const poster = useSignedMedia(wallpaper.poster);
  const moving = useSignedMedia(isIos() ? wallpaper.anim : null);
  const isVideo = wallpaper.kind === "video";
  const still = isVideo ? poster || file : file;
  if (!still) return null;
  return (
    <div aria-hidden className="chat-wallpaper pointer-events-none absolute inset-0 -z-1 overflow-hidden">
      {isVideo && isAnimated && file ? (
        <VideoWallpaper key={file} src={file} poster={poster} anim={moving} isActive={isActive} />
      ) : (
        <img src={still} alt="" decoding="async" draggable={false} className="size-full object-cover" />
      )}
      <div className="absolute inset-0 bg-black/20" />
    </div>
  );
}
