/*
 * Registers the routes by which people make sticker packs, fill them, save those of others and
 * send drawings. Handlers learn who is calling, fetch the pack or sticker, and compare its pack's
 * author with the caller wherever something is to be changed. A refusal is thrown, so the lines
 * after a check run only when it has passed. An image goes up first through the upload route, and
 * the address given back there is what the route that creates a sticker expects. Which packs a
 * person saved is kept on their shelf as a list of ids, apart from the packs themselves.
 */
import { randomUUID } from "node:crypto";
import { type Api, bodyOf, callerOf, Refusal, type Service, textOf } from "../context";
import {
  fileAddress,
  findPack,
  isLocked,
  type KeptPack,
  type KeptSticker,
  offeredSticker,
  ownFile,
  packFor,
  packsHeldBy,
  packsOf,
  removePack,
  shelfOf,
  shelves,
  stickersIn,
  stickersOf,
} from "../stickers";
import { keepPicture } from "./pictures";
import { fileOf, formOf } from "./uploads";

const LONGEST_NAME = 100;
const LONGEST_KEYWORD = 40;

/** Some parts of the client read `error`, others `detail`. */
function refuse(status: 400 | 403 | 404, text: string): never {
  // Because this throws and is typed `never`, callers can use it as a bare statement or behind
  // `??` and still have the value narrowed afterwards.
  throw new Refusal(status, { error: text, detail: text });
}

/** Packs of stickers and custom emoji, and what is in them. */
export function stickers(api: Api, service: Service): void {
  packRoutes(api, service);
  stickerRoutes(api, service);
  graffiti(api, service);
  // What the person made goes together with their shelf. Packs by other authors are left as they
  // are.
  service.on("accountDeleted", (userId) => {
    for (const { id } of packsOf(service).filter(({ author }) => author === userId)) removePack(service, id);
    shelves(service).remove(userId);
  });
}

function packRoutes(api: Api, service: Service): void {
  // The lookup comes before the author check, so 403 is for somebody who can find the pack but
  // didn't make it.
  const ownPack = (userId: string, id: string): KeptPack => {
    const pack = findPack(service, userId, id);
    return pack.author === userId ? pack : refuse(403, "Это может только автор набора");
  };

  api.get("/sticker-packs/my_packs/", (c) => {
    const { userId } = callerOf(c);
    // the server's list mixes both forms: a pack, and a pack inside `pack`
    const entries = packsHeldBy(service, userId).map((pack) => {
      const record = packFor(service, pack, userId);
      // The caller's own packs go bare and those of others are wrapped, so a reader has to look
      // for `pack` in each entry.
      return pack.author === userId ? record : { pack: record };
    });
    return c.json(entries);
  });

  api.get("/sticker-packs/:id/", (c) => {
    const { userId } = callerOf(c);
    return c.json(packFor(service, findPack(service, userId, c.req.param("id")), userId));
  });

  api.post("/sticker-packs/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    // Trimming comes before the cut, so a name of nothing but spaces ends up empty and is refused,
    // while one of 120 letters is shortened to its first 100 and accepted.
    const name = textOf(body, "name").trim().slice(0, LONGEST_NAME);
    if (!name) refuse(400, "Придумайте название набора");
    // Leaving fields out is allowed: any kind but "emoji" makes a sticker pack, and the pack is
    // public unless the body says exactly `false`.
    const pack = packsOf(service).put({
      id: randomUUID(),
      name,
      kind: body.kind === "emoji" ? "emoji" : "sticker",
      author: userId,
      is_public: body.is_public !== false,
    });
    return c.json(packFor(service, pack, userId), 201);
  });

  api.patch("/sticker-packs/:id/", async (c) => {
    const { userId } = callerOf(c);
    const pack = ownPack(userId, c.req.param("id"));
    const { open_add } = await bodyOf(c);
    // Only a real boolean passes, so the string "true" is refused. Other fields in the body are
    // ignored, as nothing but `open_add` is laid over the stored pack.
    if (typeof open_add !== "boolean") refuse(400, "Недопустимое значение");
    return c.json(packFor(service, packsOf(service).put({ ...pack, open_add }), userId));
  });

  api.delete("/sticker-packs/:id/", (c) => {
    removePack(service, ownPack(callerOf(c).userId, c.req.param("id")).id);
    return c.body(null, 204);
  });

  // The id is taken out in both cases and then put back at the end if wanted. Saving twice
  // therefore leaves one entry: with a and b saved, saving a again gives b, a. Unsaving an id that
  // isn't there changes nothing in the list.
  const keep = (userId: string, id: string, isWanted: boolean) => {
    const shelf = shelfOf(service, userId);
    const others = shelf.saved.filter((known) => known !== id);
    shelves(service).put({ ...shelf, saved: isWanted ? [...others, id] : others });
  };
  api.post("/sticker-packs/:id/save/", (c) => {
    const { userId } = callerOf(c);
    const pack = findPack(service, userId, c.req.param("id"));
    if (isLocked(service, pack, userId)) refuse(403, "Это пак для взрослых");
    // Authors hold their packs by authorship, so for them nothing is put on the shelf, and the
    // answer is the same.
    if (pack.author !== userId) keep(userId, pack.id, true);
    return c.json({});
  });
  api.post("/sticker-packs/:id/unsave/", (c) => {
    // The pack isn't looked up here, so an id can leave the shelf even when its pack no longer
    // exists.
    keep(callerOf(c).userId, c.req.param("id"), false);
    return c.json({});
  });
}

function stickerRoutes(api: Api, service: Service): void {
  // A locked pack counts as empty instead of being refused, so that a list across several packs
  // still brings the stickers of the others.
  const contentFor = (pack: KeptPack, userId: string) =>
    isLocked(service, pack, userId) ? [] : stickersIn(service, pack);

  /** What a sticker is found by: a word or an emoji. */
  const marksIn = (body: Record<string, unknown>): Pick<KeptSticker, "keyword" | "emoji"> => {
    // Only fields that came in a usable form are returned, which lets callers spread the result
    // over a sticker without touching the rest. An empty keyword passes and clears the old one. An
    // emoji is cleared with `null`, since an empty string fails the test below.
    const { keyword, emoji } = body;
    if (typeof keyword === "string" && (keyword.length > LONGEST_KEYWORD || /\s/.test(keyword))) {
      refuse(400, "Макрос — одно слово, не длиннее 40 символов");
    }
    // Country flags and keycaps such as the digit keys aren't covered by Extended_Pictographic, so
    // regional indicators and the combining keycap U+20E3 are tested as well. The `u` flag is what
    // makes `\p` work.
    if (typeof emoji === "string" && !/\p{Extended_Pictographic}|\p{RI}|\u20E3/u.test(emoji)) {
      refuse(400, "Нужен один эмодзи");
    }
    return {
      ...(typeof keyword === "string" && { keyword }),
      ...((typeof emoji === "string" || emoji === null) && { emoji }),
    };
  };

  api.get("/stickers/", (c) => {
    const { userId } = callerOf(c);
    const asked = c.req.query("pack");
    const packs = asked ? [findPack(service, userId, asked)] : packsHeldBy(service, userId);
    return c.json(packs.flatMap((pack) => contentFor(pack, userId)));
  });

  api.get("/stickers/recent/", (c) => {
    const { userId } = callerOf(c);
    // The shelf holds bare ids, and some may lead to a sticker that is no longer offered. Those
    // come back falsy and are filtered out, while the rest keep their order.
    const recent = shelfOf(service, userId).recent.map((id) => offeredSticker(service, userId, id));
    return c.json({ stickers: recent.filter(Boolean) });
  });

  api.post("/stickers/", async (c) => {
    const { userId } = callerOf(c);
    const body = await bodyOf(c);
    const pack = findPack(service, userId, textOf(body, "pack"));
    // Both conditions are needed: the pack is open for adding and the caller has saved it. Closing
    // it shuts out guests at once, though it stays on their shelves.
    const isGuest = pack.open_add && shelfOf(service, userId).saved.includes(pack.id);
    if (pack.author !== userId && !isGuest) refuse(403, "В этот набор добавляет только его автор");
    // The marks are spread last so that they replace the empty defaults. An `order` that is
    // missing or not a number becomes 0. The whole record is built before `put` runs, so a refusal
    // while building it stores nothing.
    const sticker = stickersOf(service).put({
      id: randomUUID(),
      pack: pack.id,
      file_url: ownFile(service, userId, pack, textOf(body, "file_url")),
      file_name: textOf(body, "file_name"),
      order: Number(body.order) || 0,
      keyword: "",
      emoji: null,
      repaint: false,
      ...marksIn(body),
    });
    return c.json(sticker, 201);
  });

  const ownSticker = (userId: string, id: string): KeptSticker => {
    const sticker = stickersOf(service).get(id) ?? refuse(404, "Такого стикера больше нет");
    // The right to change a sticker hangs on the pack's author, so a guest who added one can't
    // edit it later. If the pack is gone, the comparison fails too and the answer is 403.
    if (packsOf(service).get(sticker.pack)?.author !== userId) {
      refuse(403, "Менять стикеры может только автор набора");
    }
    return sticker;
  };
  api.patch("/stickers/:id/", async (c) => {
    const sticker = ownSticker(callerOf(c).userId, c.req.param("id"));
    return c.json(stickersOf(service).put({ ...sticker, ...marksIn(await bodyOf(c)) }));
  });
  api.delete("/stickers/:id/", (c) => {
    stickersOf(service).remove(ownSticker(callerOf(c).userId, c.req.param("id")).id);
    return c.body(null, 204);
  });

  api.post("/stickers/upload/", async (c) => {
    const { userId } = callerOf(c);
    const form = await formOf(c, service);
    const file = fileOf(form, service);
    // The check below reads the type from the stored record, so the file is saved first and
    // removed again if it doesn't fit. Files ending in .tgs pass by name, whatever type was
    // recorded.
    const kept = await service.files.saveBlob({ owner: userId, name: file.name, open: true }, file);
    // an animation stays unopened: it is for the client to distrust what strangers send
    if (!/^(image|video)\//.test(kept.type) && !/\.tgs$/i.test(file.name)) {
      service.files.remove(kept.id);
      refuse(400, "Стикером может быть картинка, видео или анимация .tgs");
    }
    const kind = form.get("kind") === "emoji" ? "emoji" : "sticker";
    return c.json({ file_url: fileAddress(kind, kept.id), file_name: kept.name });
  });
}

/** Drawings sent once are kept as stickers, in a pack that only their author sees. */
function graffiti(api: Api, service: Service): void {
  api.post("/graffiti/", async (c) => {
    const { userId } = callerOf(c);
    const drawing = fileOf(await formOf(c, service), service);
    // by this folder readers know a drawing from a photo
    const file_url = (await keepPicture(service, userId, drawing)).replace(
      "/media/",
      "/media/stickers/graffiti/",
    );
    // The pack is recognised by its author and the `is_graffiti` flag, not by its name. It is made
    // with the first drawing and reused for later ones.
    const packs = packsOf(service);
    const pack =
      packs.find(({ author, is_graffiti }) => author === userId && is_graffiti === true) ??
      packs.put({ id: randomUUID(), author: userId, name: "Граффити", kind: "sticker", is_graffiti: true });
    // The stickers are counted before this one is stored, so the first drawing gets order 0 and
    // the third gets 2.
    const sticker = stickersOf(service).put({
      id: randomUUID(),
      pack: pack.id,
      file_url,
      file_name: drawing.name,
      emoji: null,
      keyword: "",
      order: stickersIn(service, pack).length,
    });
    return c.json(sticker, 201);
  });
}
