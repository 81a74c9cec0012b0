/*
 * Sets and removes the pictures behind chats. The scope steers both routes: "me" writes to the
 * caller's membership, "chat" to the room itself. Each route finds the room, checks the scope, and
 * passes the new value to change, which stores it and then tells those concerned.
 */
import type { ChatWallpaperInfo } from "@/server/api/records";
import { managesChannel, patchMember, patchRoom, type Room, roomOf } from "../chatting/rooms";
import { type Api, callerOf, refuse, type Service } from "../context";
import { fileOf, formOf } from "./uploads";

type Scope = "chat" | "me";

/** The picture behind a chat: one for everybody in it, and each member's own over it. */
export function wallpapers(api: Api, service: Service): void {
  const checkScope = (room: Room, userId: string, scope: unknown): Scope => {
    if (scope !== "me" && scope !== "chat") refuse(400, "Неизвестно, для кого эти обои");
    // Only channels are restricted; in other rooms the shared picture isn't kept to managers.
    if (scope === "chat" && room.kind === "channel" && !managesChannel(room, userId)) {
      refuse(403, "Обои канала ставят только его владелец и админы");
    }
    return scope;
  };
  const change = (room: Room, userId: string, scope: Scope, wallpaper: ChatWallpaperInfo | null): void => {
    if (scope === "me") patchMember(service, room.id, userId, { wallpaper });
    else patchRoom(service, room, { wallpaper });
    // The event names just the chat, so clients have to fetch the new wallpaper themselves.
    const audience = scope === "me" ? [userId] : Object.keys(room.members);
    service.push(audience, { type: "wallpaper", chat_id: room.id });
  };
  api.post("/chats/:id/wallpaper/", async (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    const form = await formOf(c, service);
    // Checked before the file is saved, so that a refusal leaves nothing stored.
    const scope = checkScope(room, userId, form.get("scope"));
    const picture = fileOf(form, service);
    const file = await service.files.saveBlob({ owner: userId, name: picture.name, open: false }, picture);
    // The type is read from the stored file, so an unfit one has to be removed again. "image/png"
    // gives "image", "audio/mpeg" gives undefined.
    const kind = /^(image|video)\//.exec(file.type)?.[1] as "image" | "video" | undefined;
    if (!kind) {
      service.files.remove(file.id);
      refuse(400, "На обои годятся фото, gif и видео");
    }
    const { poster: still } = await service.files.addPoster(file);
    const wallpaper: ChatWallpaperInfo = {
      kind,
      url: `s3://${file.id}`,
      // nothing here turns a video into a moving picture: the still one stands for both
      ...(still && { poster: `s3://${still}`, anim: `s3://${still}` }),
    };
    change(room, userId, scope, wallpaper);
    return c.json({ wallpaper });
  });

  api.delete("/chats/:id/wallpaper/", (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    const scope = checkScope(room, userId, c.req.query("scope"));
    const isHiding = c.req.query("hide") === "1";
    if (isHiding && scope === "chat") refuse(400, "Скрыть обои можно только у себя");
    // Two different values: "none" covers the shared picture for this member, while null takes
    // their own away and lets the shared one show again.
    change(room, userId, scope, isHiding ? { kind: "none" } : null);
    return c.json({});
  });
}
