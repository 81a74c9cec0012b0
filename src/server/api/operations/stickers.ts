/*
 * Covers sticker packs, their stickers, imports and drawn graffiti. Plain requests stand in
 * `table`, and `myGraffiti` combines two of them: it looks for the graffiti pack among the user's
 * packs, then asks for that pack's stickers. A new sticker also takes two calls, because
 * `uploadSticker` answers with the file's address and name, which `createSticker` then takes.
 */
import { DELETE, filled, GET, operations, PATCH, POST } from "../operation";
import type {
  PackKind,
  Sticker,
  StickerImportJob,
  StickerImportProgress,
  StickerPack,
  StickerPackEntry,
} from "../records";

const table = operations({
  /** Each entry is a pack or a record that holds one under `pack`. */
  getMyStickerPacks: () =>
    GET`/sticker-packs/my_packs/`.gives<StickerPackEntry[]>().or("Failed to load sticker packs"),
  getStickerPack: (id: string) => GET`/sticker-packs/${id}/`.gives<StickerPack>().or("Пак не найден"),
  // Defaults make a public pack of kind "sticker". `isPublic` precedes `kind`, so pass `undefined`
  // for it to choose a kind and stay public.
  createStickerPack: (name: string, description?: string, isPublic = true, kind: PackKind = "sticker") =>
    POST`/sticker-packs/`
      .json({ name, description, is_public: isPublic, kind })
      .gives<StickerPack>()
      .or("Не удалось создать набор"),
  setStickerPackOpenAdd: (id: string, openAdd: boolean) =>
    PATCH`/sticker-packs/${id}/`
      .json({ open_add: openAdd })
      .mayGive()
      .or("Не удалось сохранить", "error", "detail"),
  saveStickerPack: (id: string) => POST`/sticker-packs/${id}/save/`.or("Не удалось добавить пак"),
  unsaveStickerPack: (id: string) => POST`/sticker-packs/${id}/unsave/`.or("Не удалось убрать пак"),
  deleteStickerPack: (id: string) =>
    DELETE`/sticker-packs/${id}/`.accepts(404).errorOr("Не удалось удалить пак"),
  // The import is started here and followed with `telegramImportProgress`, which takes an id
  // rather than the address.
  importTelegramStickers: (url: string) =>
    POST`/sticker-packs/import-telegram/`
      .json({ url })
      .gives<StickerImportJob>()
      .errorOr("Не удалось импортировать набор"),
  telegramImportProgress: (id: string) =>
    GET`/sticker-packs/import-telegram/${id}/`.gives<StickerImportProgress>().or("Импорт не найден"),

  getStickers: (packId?: string) =>
    GET`/stickers/`
      .ask(filled({ pack: packId }))
      .gives<Sticker[]>()
      .or("Failed to load stickers"),
  getRecentStickers: () => GET`/stickers/recent/`.lists<Sticker>("stickers").or("Failed to load stickers"),
  createSticker: (
    pack: string,
    fileUrl: string,
    fileName: string,
    order = 0,
    keyword = "",
    emoji?: string | null,
  ) =>
    POST`/stickers/`
      .json({ pack, file_url: fileUrl, file_name: fileName, order, ...filled({ keyword, emoji }) })
      .gives<Sticker>()
      .or("Не удалось добавить стикер"),
  // `fields` goes out as given, so the caller decides which of the two properties the request
  // names.
  updateSticker: (id: string, fields: { keyword?: string; emoji?: string | null }) =>
    PATCH`/stickers/${id}/`.json(fields).gives<Sticker>().or("Не удалось изменить стикер", "detail"),
  deleteSticker: (id: string) => DELETE`/stickers/${id}/`.or("Не удалось удалить стикер"),
  uploadSticker: (file: Blob, kind?: PackKind) =>
    POST`/stickers/upload/`
      .form({ file, kind })
      .gives<{ file_url: string; file_name: string }>()
      .errorOr("Не удалось загрузить файл стикера"),
  // The blob is wrapped in a `File` to give it a name; its own type is carried over, as a new
  // `File` would otherwise have an empty one.
  saveGraffiti: (file: Blob) =>
    POST`/graffiti/`
      .form({ file: new File([file], "graffiti.png", { type: file.type }) })
      .gives<Sticker>()
      .errorOr("Не удалось сохранить граффити"),
});

export const stickers = {
  ...table,

  /** The stickers that the user drew; none before the first. */
  async myGraffiti(): Promise<Sticker[]> {
    const entries = await table.getMyStickerPacks();
    // Entries come in two shapes, so each is reduced to its pack before the flag is tested. The
    // first flagged pack wins.
    const pack = entries
      .map((entry) => ("pack" in entry ? entry.pack : entry))
      .find(({ is_graffiti }) => is_graffiti);
    // Without a graffiti pack the second request is skipped: `getStickers` without an id wouldn't
    // be tied to any pack.
    return pack ? table.getStickers(pack.id) : [];
  },
};
