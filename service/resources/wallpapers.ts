import { managesChannel, patchMember, patchRoom, type Room, roomOf, type Wallpaper } from "../chatting/rooms";
import { type Api, callerOf, refuse, type Service } from "../context";

/** The picture behind a chat: one for everybody in it, and each member's own over it. */
export function wallpapers(api: Api, service: Service): void {
  const change = (room: Room, userId: string, scope: string, wallpaper: Wallpaper | null): void => {
    if (scope === "me") {
      patchMember(service, room.id, userId, { wallpaper });
      service.push([userId], { type: "wallpaper", chat_id: room.id });
      return;
    }
    if (scope !== "chat") refuse(400, "Неизвестно, для кого эти обои");
    if (room.kind === "channel" && !managesChannel(room, userId)) {
      refuse(403, "Обои канала ставят только его владелец и админы");
    }
    patchRoom(service, room, { wallpaper });
    service.push(Object.keys(room.members), { type: "wallpaper", chat_id: room.id });
  };

  api.post("/chats/:id/wallpaper/", async (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    const form = await c.req.formData();
    const blob = form.get("file");
    if (!(blob instanceof Blob)) refuse(400, "Файл не пришёл");
    const file = await service.files.saveBlob({ owner: userId, name: blob.name, open: false }, blob);
    const kind = /^(image|video)\//.exec(file.type)?.[1] as "image" | "video" | undefined;
    if (!kind) refuse(400, "На обои годятся фото, gif и видео");
    const wallpaper: Wallpaper = { kind, url: `s3://${file.id}`, poster: null };
    change(room, userId, String(form.get("scope")), wallpaper);
    return c.json({ wallpaper });
  });

  api.delete("/chats/:id/wallpaper/", (c) => {
    const { userId } = callerOf(c);
    const room = roomOf(service, userId, c.req.param("id"));
    change(room, userId, c.req.query("scope") ?? "", c.req.query("hide") === "1" ? { kind: "none" } : null);
    return c.json({});
  });
}
