import { translate } from "@/platform/i18n";
import type { LastMessagePreview, Message, PreviewEmoji, TextEntity } from "@/server/api/records";

/** The server's previews are this long. */
const PREVIEW_LENGTH = 200;

/** The words of the server in its previews; everything else there was written by people. */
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

/** Which of these words names a message without text, not translated yet; null when it has no name. */
export function wordForContent(message: Message): string | null {
  if (message.cipher) return "Зашифрованное сообщение";
  if (message.geo_lat != null) return "📍 Геопозиция";
  if (message.sticker) return "Стикер";
  if (message.video_url) return "Видео-сообщение";
  if (message.voice_url) return "Голосовое сообщение";
  return message.file_url ? "Файл" : null;
}

/** The text in one line, with its spoilers covered letter by letter: every offset in it stays true. */
export function lineOf({ content, entities }: Pick<Message, "content" | "entities">): string {
  let line = (content ?? "").replace(/\s/g, " ");
  for (const { type, offset, length } of entities ?? []) {
    if (type !== "spoiler") continue;
    const hidden = line.slice(offset, offset + length).replace(/\S/g, "░");
    line = line.slice(0, offset) + hidden + line.slice(offset + length);
  }
  return line;
}

const isCustomEmoji = ({ type, url }: TextEntity): boolean =>
  type === "custom_emoji" && typeof url === "string";

/** The message as the list shows it, just like the server will. */
export function previewOf(message: Message): LastMessagePreview & { created_at: string } {
  const line = message.geo_lat == null && !message.cipher ? lineOf(message) : "";
  const start = line.length - line.trimStart().length;
  const text = line.trim().slice(0, PREVIEW_LENGTH);
  const emoji = (message.entities ?? []).flatMap((entity): PreviewEmoji[] => {
    const offset = entity.offset - start;
    if (!isCustomEmoji(entity) || offset < 0 || offset + entity.length > text.length) return [];
    const { length, url, repaint } = entity;
    return [{ offset, length, url: String(url), ...(repaint === true && { repaint }) }];
  });
  return {
    text: text || (wordForContent(message) ?? "Сообщение"),
    sender_id: String(message.sender?.id ?? message.sender_id ?? ""),
    read: false,
    ...(message.cipher && { cipher: message.cipher }),
    ...(emoji.length > 0 && { emoji }),
    created_at: message.created_at,
  };
}
