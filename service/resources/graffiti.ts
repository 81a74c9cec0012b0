/*
 * Turns an uploaded drawing into a stored file and a sticker, then lists the caller's own packs
 * and stickers. Stickers know their pack but not their author, so each lookup by person goes
 * through the packs first. The pack for drawings is made with the first one and reused afterwards.
 */
import { randomUUID } from "node:crypto";
import { type Api, callerOf, refuse, type Service } from "../context";
import { fileOf, formOf } from "./uploads";

interface Sticker {
  id: string;
  pack: string;
  file_url: string;
  file_name: string;
  emoji: string;
  keyword: string;
  /**
   * Place in the pack, counted from 0; a higher number is a later drawing.
   */
  order: number;
}

interface StickerPack {
  id: string;
  author: string;
  name: string;
  kind: "sticker" | "emoji";
  is_graffiti: boolean;
}

/** Drawings sent once are kept as stickers, in a pack that only their author sees. */
export function graffiti(api: Api, service: Service): void {
  const packs = service.store.collection<StickerPack>("sticker-packs");
  const stickers = service.store.collection<Sticker>("stickers");
  service.on("accountDeleted", (userId) => {
    // The ids must be collected before the packs go, since they are the only link from a person to
    // the stickers.
    const own = packs.filter(({ author }) => author === userId).map(({ id }) => id);
    stickers.removeWhere(({ pack }) => own.includes(pack));
    packs.removeWhere(({ author }) => author === userId);
  });
  const stickersOf = (packId: string) =>
    stickers.filter(({ pack }) => pack === packId).sort((a, b) => b.order - a.order);

  api.post("/graffiti/", async (c) => {
    const { userId } = callerOf(c);
    const drawing = fileOf(await formOf(c, service), service);
    const file = await service.files.saveBlob({ owner: userId, name: drawing.name, open: true }, drawing);
    // The type is read from the saved file, so a file that is no picture has to be removed again.
    if (!file.type.startsWith("image/")) {
      service.files.remove(file.id);
      refuse(400, "Это не картинка");
    }
    const pack =
      packs.find(({ author, is_graffiti }) => author === userId && is_graffiti) ??
      packs.put({ id: randomUUID(), author: userId, name: "Граффити", kind: "sticker", is_graffiti: true });
    // The count is taken before the new sticker is stored: with three in the pack, it gets 3.
    const sticker = stickers.put({
      id: randomUUID(),
      pack: pack.id,
      file_url: `/media/${file.id}`,
      file_name: file.name,
      emoji: "",
      keyword: "",
      order: stickersOf(pack.id).length,
    });
    return c.json(sticker, 201);
  });

  api.get("/sticker-packs/my_packs/", (c) => {
    const { userId } = callerOf(c);
    const own = packs.filter(({ author }) => author === userId);
    return c.json(own.map((pack) => ({ ...pack, stickers_count: stickersOf(pack.id).length })));
  });

  api.get("/stickers/", (c) => {
    const { userId } = callerOf(c);
    const own = packs.filter(({ author }) => author === userId).map(({ id }) => id);
    const asked = c.req.query("pack");
    // Filtering starts from the caller's packs, so asking for somebody else's gives an empty list.
    return c.json(own.filter((id) => !asked || id === asked).flatMap(stickersOf));
  });
}
