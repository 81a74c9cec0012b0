import type { ChatWallpaperInfo } from "@/server/api/records";
import { findRoom, type KeptMessage, messagesOf, rooms, roomsOf } from "../chatting/rooms";
import type { Service } from "../context";
import { keyOf } from "../files";
import { accountsOf, changeOwn } from "../profiles";
import { isPicture, type KeptImage, keepImage, letLook } from "../resources/saved-images";
import type { Login } from "./people";

/** Who keeps how many pictures. */
const KEEPERS: Partial<Record<Login, number>> = { anna: 7, boris: 12, mina: 3 };
/** Their newest picture or film hangs behind their chat. */
const DECORATED: ReadonlyArray<readonly [Login, Login]> = [
  ["anna", "timur"],
  ["anna", "katya"],
];

/**
 * What people did with what they were sent: keep it in their profile, hang it behind a chat. Mina shows what she
 * keeps to Boris only.
 */
export function keepAndHang(service: Service, ids: Record<Login, string>): void {
  for (const [login, count] of Object.entries(KEEPERS) as Array<[Login, number]>) {
    const kept = picturesFor(service, ids[login]).slice(0, count);
    for (const [at, message] of kept.reverse().entries()) {
      const admirers = [ids.lena, ids.sonya, ids.timur].filter((id) => id !== ids[login]).slice(0, at % 4);
      keepImage(service, ids[login], message, admirers);
    }
  }
  changeOwn(service, accountsOf(service).get(ids.mina)!, { saved_visibility: "selected" });
  letLook(service, ids.mina, ids.boris);
  for (const [one, other] of DECORATED) {
    const room = findRoom(service, "direct", [ids[one], ids[other]]);
    const wallpaper = room && wallpaperOf(service, messagesOf(service, room).all());
    if (wallpaper) rooms(service).patch(room.id, { wallpaper });
  }
}

/** The newest first, each once: several people may have sent it. */
function picturesFor(service: Service, userId: string): Array<KeptMessage & KeptImage> {
  const found = roomsOf(service, userId)
    .flatMap((room) => messagesOf(service, room).all())
    .filter((message) => isPicture(service, message))
    .sort((a, b) => (a.created_at < b.created_at ? 1 : -1));
  return [...new Map(found.map((message) => [message.file_name, message])).values()];
}

function wallpaperOf(service: Service, messages: KeptMessage[]): ChatWallpaperInfo | null {
  for (const { file_url, poster_url } of messages.reverse()) {
    const type = service.files.get(keyOf(file_url ?? "") ?? "")?.type ?? "";
    if (!file_url) continue;
    if (type.startsWith("image/")) return { kind: "image", url: file_url };
    if (type.startsWith("video/"))
      return { kind: "video", url: file_url, poster: poster_url, anim: poster_url };
  }
  return null;
}
