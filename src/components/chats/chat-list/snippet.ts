import { translate } from "@/platform/i18n";
import type { Message } from "@/server/api/records";

/** What the server writes into a chat's newest message where it has no text. */
const PREVIEW_PLACEHOLDERS: ReadonlySet<string> = new Set([
  "Стикер",
  "Видео-сообщение",
  "Голосовое сообщение",
  "Файл",
  "Сообщение",
  "📍 Геопозиция",
  "Зашифрованное сообщение",
]);

/** Translates the server's own words; what people wrote stays as it is. */
export const translatePreviewPlaceholder = (text: string): string =>
  PREVIEW_PLACEHOLDERS.has(text) ? translate(text) : text;

export function isImageFile({ file_url, file_name }: Pick<Message, "file_url" | "file_name">): boolean {
  return Boolean(file_url) && /\.(jpe?g|png|gif|webp|heic|avif)$/i.test(file_name || file_url || "");
}

/** A message in one line. */
export function messageSnippet(message: Message): string {
  const text = message.content?.trim();
  if (text) return text;
  if (message.cipher) return `🔒 ${translate("Зашифрованное сообщение")}`;
  if (message.video_url) return `▲ ${translate("Видео-сообщение")}`;
  if (message.voice_url) return `🎤 ${translate("Голосовое сообщение")}`;
  if (message.sticker) return translate("Стикер");
  if (message.geo_lat != null) return `📍 ${translate("Геопозиция")}`;
  if ("poll" in message && message.poll) return `📊 ${translate("Опрос")}`;
  const { action } = message;
  if (typeof action === "object" && action && "emoji" in action && action.emoji) return String(action.emoji);
  if (isImageFile(message)) return "";
  if (message.file_url) return `📎 ${message.file_name || translate("Файл")}`;
  return translate("Сообщение");
}
