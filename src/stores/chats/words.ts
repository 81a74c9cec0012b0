import { translate } from "@/platform/i18n";
import { plainTextPreview } from "@/platform/markup";
import type { LastMessagePreview, Message, PreviewEmoji } from "@/server/api/records";
import { actionSentence } from "@/stores/actions";

/** The server's previews are this long. */
const PREVIEW_LENGTH = 200;
/** Stands for each letter under a spoiler. */
const HIDDEN = "░";

/** The words of the server in its previews; everything else there was written by people. */
const FIXED_PREVIEW_TEXTS: ReadonlySet<string> = new Set([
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

/** The text in one line, without what its formatting hides: every offset in it stays true. */
export const lineOf = ({ content, entities }: Pick<Message, "content" | "entities">): string =>
  plainTextPreview(content ?? "", entities).replace(/\s/g, " ");

/** An action as the list says it, where "You: " stands before one's own. */
export function actionLine(message: Message, ownId: string): string {
  const { text = "" } = actionSentence(message, ownId) ?? {};
  const you = translate("Вы: ").replace(/:?\s*$/, "");
  return message.sender?.id === ownId ? text.replace(` ${you} `, " ") : text;
}

/** The message as the list shows it, just like the server will. */
export function previewOf(message: Message, ownId = ""): LastMessagePreview & { created_at: string } {
  const isPlain = message.geo_lat == null && !message.cipher;
  const line = isPlain ? actionLine(message, ownId) || lineOf(message) : "";
  const start = line.length - line.trimStart().length;
  const text = line
    .trim()
    .slice(0, PREVIEW_LENGTH)
    .replace(/[\uD800-\uDBFF]$/, ""); // half an emoji
  const emoji = (message.entities ?? []).flatMap((entity): PreviewEmoji[] => {
    const { type, length, url, repaint } = entity;
    const offset = entity.offset - start;
    const isShown = offset >= 0 && offset + length <= text.length && text[offset] !== HIDDEN;
    if (type !== "custom_emoji" || typeof url !== "string" || !isShown) return [];
    return [{ offset, length, url, ...(repaint === true && { repaint }) }];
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
