import type { ChatKind } from "@/server/api/records";
import { readDraft, saveDraft } from "@/stores/drafts";
import type { Outgoing } from "./types";

/** The text fields on the page, by chat: each says whether it had room for what came back. */
const fields = new Map<string, (message: Outgoing) => boolean>();
/** The name under which the text that came back last was sent: it may have arrived after all. */
const returned = new Map<string, { text: string; clientId: string }>();

const textOf = ({ content }: Outgoing): string => ("text" in content ? content.text : "");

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
  const take = fields.get(chatId);
  const text = textOf(message);
  if (take) {
    if (!take(message)) return false;
  } else {
    const mayBeStored = kind !== null && kind !== "secret";
    if (!mayBeStored || !text || readDraft(chatId)) return false;
    saveDraft(chatId, text);
  }
  returned.set(chatId, { text, clientId });
  return true;
}

/** The name of a text that came back and is now sent again as it was. */
export function returnedIdOf(chatId: string, message: Outgoing): string | null {
  const last = returned.get(chatId);
  returned.delete(chatId);
  return last && last.text === textOf(message) ? last.clientId : null;
}
