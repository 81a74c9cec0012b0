import { translate } from "@/platform/i18n";
import type { Message } from "@/server/api/records";
import { wordForContent } from "@/stores/chats";

export function isImageFile({ file_url, file_name }: Pick<Message, "file_url" | "file_name">): boolean {
  return Boolean(file_url) && /\.(jpe?g|png|gif|webp|heic|avif)$/i.test(file_name || file_url || "");
}

const MARKS: Partial<Record<string, string>> = {
  "Зашифрованное сообщение": "🔒 ",
  "Видео-сообщение": "▲ ",
  "Голосовое сообщение": "🎤 ",
};

/** A message in one line. */
export function messageSnippet(message: Message): string {
  const text = message.content?.trim();
  if (text) return text;
  const word = wordForContent(message);
  if (word !== null && word !== "Файл") return `${MARKS[word] ?? ""}${translate(word)}`;
  if ("poll" in message && message.poll) return `📊 ${translate("Опрос")}`;
  const { action } = message;
  if (typeof action === "object" && action && "emoji" in action && action.emoji) return String(action.emoji);
  if (isImageFile(message)) return "";
  return word ? `📎 ${message.file_name || translate(word)}` : translate("Сообщение");
}
