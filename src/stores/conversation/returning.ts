import { entitiesToMarkup } from "@/platform/markup";
import type { ChatKind } from "@/server/api/records";
import { findChat, isFeed, openChat, savedChat } from "@/stores/chats";
import { readDraft, saveDraft } from "@/stores/drafts";
import { returnOrShow } from "@/stores/lost-words";
import type { MessageBody } from "./packing";
import type { Content, Outgoing } from "./types";

type Written = Extract<Content, { files: unknown }>;

/** The text fields on the page, by chat: each says whether it had room for what came back. */
const fields = new Map<string, (message: Outgoing) => boolean>();

/** The message without its file or track, which can be chosen again. */
function writtenPart({ content, replyTo, ...options }: Outgoing): Outgoing & { content: Written } {
  const written: Written = { text: "", entities: [], ...("text" in content && content), files: [] };
  const { text, entities, sound } = written;
  return {
    ...options,
    content: { text, entities, files: [], ...(sound && { sound }) },
    ...(replyTo && { replyTo }),
  };
}

/** Texts that the server refused come back to this field until undone. */
export function takeReturned(chatId: string, take: (message: Outgoing) => boolean): () => void {
  fields.set(chatId, take);
  return () => {
    if (fields.get(chatId) === take) fields.delete(chatId);
  };
}

/** Puts the words into the chat's draft when the files sent with them were lost with their page. */
export function returnWords({ chatId, copy, message: { replyTo }, replyToId }: MessageBody): void {
  // the words of an album are in its first message
  const { markup, custom: ranges } = entitiesToMarkup(copy?.content ?? "", copy?.entities);
  const answered = replyTo && { id: replyToId ?? replyTo.key, quote: replyTo.quote };
  returnOrShow(chatId, markup, { answered, ranges });
}

/** The chat was deleted, or the user was removed from it: refused words can't go back into its text field. */
export const isChatGone = (chatId: string): boolean =>
  !findChat(chatId) && ![openChat.get()?.id, savedChat.get()?.id].includes(chatId);

/** Puts a refused message back into the chat's empty text field or draft; false when both hold something. */
export function giveBack(chatId: string, kind: ChatKind | null, message: Outgoing): boolean {
  const written = writtenPart(message);
  const { replyTo, silent, effect } = written;
  const { text, entities, sound } = written.content;
  const take = fields.get(chatId);
  // nothing was written, so nothing is lost
  if (!text && !sound) {
    if (replyTo) take?.(written);
    return true;
  }
  if (take) return take(written);
  // a stored draft needs words, and can't name an answered message without its server id
  const mayBeStored = kind !== null && kind !== "secret" && text && !replyTo;
  // a feed's text field wouldn't show the draft, and write over it
  if (!mayBeStored || isFeed(kind) || readDraft(chatId)) return false;
  const { markup, custom: ranges } = entitiesToMarkup(text, entities);
  const sendAs = silent || effect ? { ...(silent && { silent }), ...(effect && { effect }) } : undefined;
  saveDraft(chatId, markup, { ranges, sound, sendAs });
  // a storage may be full, or the text too long for a draft
  if (readDraft(chatId) === markup) return true;
  saveDraft(chatId, "");
  return false;
}
