import { entitiesToMarkup } from "@/platform/markup";
import type { ChatKind } from "@/server/api/records";
import { readDraft, saveDraft } from "@/stores/drafts";
import type { Content, Outgoing } from "./types";

type Written = Extract<Content, { files: unknown }>;

/** The text fields on the page, by chat: each says whether it had room for what came back. */
const fields = new Map<string, (message: Outgoing) => boolean>();
/** The name under which the text that came back last was sent: it may have arrived after all. */
const returned = new Map<string, { text: string; clientId: string }>();

const textOf = ({ content }: Outgoing): string => ("text" in content ? content.text : "");

/** Only the words, and what they answer: a file or a track is chosen again. */
function writtenPart({ content, replyTo, ...options }: Outgoing): Outgoing & { content: Written } {
  const written: Written = { text: "", entities: [], ...("text" in content && content), files: [] };
  const { text, entities, sound } = written;
  return {
    ...options,
    content: { text, entities, files: [], ...(sound && { sound }) },
    ...(replyTo && { replyTo }),
  };
}

/** What may outlive the page of an unsent message; null when nothing was written. */
export const wordsOf = (message: Outgoing): Outgoing | null =>
  textOf(message) ? writtenPart(message) : null;

/** Texts that can't be sent come back to this field until undone. */
export function takeReturned(chatId: string, take: (message: Outgoing) => boolean): () => void {
  fields.set(chatId, take);
  return () => {
    if (fields.get(chatId) === take) fields.delete(chatId);
  };
}

/** Into the same chat's empty field, else into its draft; false when both hold something else. */
export function giveBack(
  chatId: string,
  kind: ChatKind | null,
  message: Outgoing,
  clientId: string,
): boolean {
  const written = writtenPart(message);
  const { text, entities, sound } = written.content;
  const take = fields.get(chatId);
  // without words nothing is lost
  if (!text && !sound) {
    if (written.replyTo) take?.(written);
    return true;
  }
  if (take) {
    if (!take(written)) return false;
  } else {
    const mayBeStored = kind !== null && kind !== "secret";
    if (!mayBeStored || !text || readDraft(chatId)) return false;
    saveDraft(chatId, entitiesToMarkup(text, entities).markup);
  }
  if ("files" in message.content) returned.set(chatId, { text, clientId });
  return true;
}

/** The name of a text that came back and is now sent again as it was. */
export function returnedIdOf(chatId: string, message: Outgoing): string | null {
  const last = returned.get(chatId);
  if (!("files" in message.content)) return null;
  returned.delete(chatId);
  return last && last.text === textOf(message) ? last.clientId : null;
}
