import { translate } from "@/platform/i18n";
import { plainTextPreview } from "@/platform/markup";
import type { LastMessageSummary, Message } from "@/server/api/records";
import type { Row } from "./types";

const PREVIEW_LENGTH = 120;

/** The server's own words in previews; everything else was written by people. */
export const FIXED_PREVIEW_TEXTS: ReadonlySet<string> = new Set([
  "Стикер",
  "Видео-сообщение",
  "Голосовое сообщение",
  "Файл",
  "Сообщение",
  "📍 Геопозиция",
  "Зашифрованное сообщение",
]);

export const localisePreview = (text: string): string =>
  FIXED_PREVIEW_TEXTS.has(text) ? translate(text) : text;

/** By whole characters: half an emoji is a box. */
const cut = (text: string): string =>
  text.length <= PREVIEW_LENGTH ? text : text.slice(0, PREVIEW_LENGTH).replace(/[\uD800-\uDBFF]$/, "");

/** A message in a few words. */
export function lastMessageText(message: Message): string {
  if (message.geo_lat != null) return translate("📍 Геопозиция");
  const text = cut(plainTextPreview(message.content ?? "", message.entities).trim());
  if (text) return text;
  if (message.sticker) return translate("Стикер");
  if (message.video_url) return translate("Видео-сообщение");
  if (message.voice_url) return translate("Голосовое сообщение");
  return translate(message.file_url ? "Файл" : "Сообщение");
}

export const authorOf = ({ sender, sender_id }: Message): string | undefined => sender?.id ?? sender_id;

export const isReadByOthers = (message: Message): boolean =>
  message.read_by?.some(({ id }) => id !== authorOf(message)) === true;

/** What the chat list is told of the newest message; nothing of one that can't be read yet. */
export function summaryOf(row: Row, ownId: string): LastMessageSummary | null {
  if (row.cipher && !row.opened) return null;
  const message = { ...row, ...row.opened?.fields };
  const sender_id = authorOf(row) ?? "";
  const read = sender_id !== ownId || row.is_read === true || isReadByOthers(row);
  return { id: row.id, text: lastMessageText(message), sender_id, created_at: row.created_at, read };
}
