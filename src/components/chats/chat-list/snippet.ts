/*
 * Puts a message into one line for a given reader. Written text wins, then the content's kind, a
 * poll, an action's emoji and finally a file.
 */
import { translate } from "@/platform/i18n";
import { plainTextPreview } from "@/platform/markup";
import type { Message } from "@/server/api/records";
import { actionSentence } from "@/stores/actions";
import { wordForContent } from "@/stores/chats";

export function isImageFile({ file_url, file_name }: Pick<Message, "file_url" | "file_name">): boolean {
  // The name is tested before the address, which may lack an extension.
  return Boolean(file_url) && /\.(jpe?g|png|gif|webp|heic|avif)$/i.test(file_name || file_url || "");
}

/**
 * Keyed by the untranslated words, so the lookup works in whatever language is shown.
 */
const MARKS: Partial<Record<string, string>> = {
  "Зашифрованное сообщение": "🔒 ",
  "Видео-сообщение": "▲ ",
  "Голосовое сообщение": "🎤 ",
};

/** What a message says to this reader, without what its formatting hides. */
export function messageSnippet(message: Message, ownId: string): string {
  const text = plainTextPreview(message.content ?? "", message.entities).trim();
  if (text) return actionSentence(message, ownId)?.text ?? text;
  const word = wordForContent(message);
  // "Файл" is held back until polls, actions and images have been ruled out.
  if (word !== null && word !== "Файл") return `${MARKS[word] ?? ""}${translate(word)}`;
  if ("poll" in message && message.poll) return `📊 ${translate("Опрос")}`;
  const { action } = message;
  if (typeof action === "object" && action && "emoji" in action && action.emoji) return String(action.emoji);
  if (isImageFile(message)) return "";
  return word ? `📎 ${message.file_name || translate(word)}` : translate("Сообщение");
}
