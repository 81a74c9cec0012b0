import { translate } from "@/platform/i18n";
import { cutText } from "@/platform/text";
import type { LastMessageSummary, Message } from "@/server/api/records";
import { actionSentence } from "@/stores/actions";
import { actionLine, lineOf, wordForContent } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import type { Row } from "./types";

const PREVIEW_LENGTH = 120;

/** The text, or an action's sentence, which reads differently for each person. */
const wordsIn = (message: Message): string =>
  actionSentence(message, ownProfile.get()?.id ?? "")?.text ?? lineOf(message);

/** A message in a few words. A secret one must have been opened before. */
export function lastMessageText(message: Message): string {
  const text = message.geo_lat == null && cutText(wordsIn(message).trim(), PREVIEW_LENGTH);
  return text || translate(wordForContent({ ...message, cipher: null }) ?? "Сообщение");
}

export const authorOf = ({ sender, sender_id }: Message): string | undefined => sender?.id ?? sender_id;

export const isReadByOthers = (message: Message): boolean =>
  message.read_by?.some(({ id }) => id !== authorOf(message)) === true;

/** What the chat list is told of the newest message; null while a secret one isn't decrypted. */
export function summaryOf(row: Row, ownId: string): LastMessageSummary | null {
  if (row.cipher && !row.opened) return null;
  const message = { ...row, ...row.opened?.fields };
  const sender_id = authorOf(row) ?? "";
  const read = sender_id !== ownId || row.is_read === true || isReadByOthers(row);
  const text = actionLine(message, ownId) || lastMessageText(message);
  return { id: row.id, text, sender_id, created_at: row.created_at, read };
}
