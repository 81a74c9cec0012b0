import type { Chat, LastMessagePreview } from "@/server/api/records";

/**
 * The previews of secret chats as the server sent them. An open window reports the decrypted text: it may be
 * shown, but what goes to the disk stays encrypted.
 */
const sealedPreviews = new Map<string, LastMessagePreview | null>();

/** Takes the previews of a list that holds no decrypted text yet. */
export function rememberSealed(list: readonly Chat[]): readonly Chat[] {
  for (const { id, kind, last_message } of list) {
    if (kind === "secret") sealedPreviews.set(id, last_message ?? null);
  }
  return list;
}

/** The chat as it may be stored. */
export const sealChat = (chat: Chat): Chat =>
  chat.kind === "secret" ? { ...chat, last_message: sealedPreviews.get(chat.id) ?? null } : chat;
