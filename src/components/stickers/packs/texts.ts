/*
 * Builds the wording about packs from their fields, for the pages and the questions.
 */
import { plural, translate } from "@/platform/i18n";
import type { StickerPack } from "@/server/api/records";

/** How many items a pack has, in words. */
export const countItems = ({ kind, stickers_count = 0 }: StickerPack): string =>
  kind === "emoji"
    ? plural(stickers_count, "{n} эмодзи", "{n} эмодзи", "{n} эмодзи")
    : plural(stickers_count, "{n} стикер", "{n} стикера", "{n} стикеров");

/**
 * The author may be null or something other than an object; both give an empty string, as does a
 * missing name.
 */
export const authorOf = ({ author }: StickerPack): string =>
  (typeof author === "object" && author?.username) || "";

export const deleteQuestion = ({ name }: Pick<StickerPack, "name">): string =>
  translate("Удалить набор «{name}» у всех, кто его сохранил? Это необратимо.", { name });
