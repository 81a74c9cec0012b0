import { api } from "@/server/api";
import { conversationOf } from "../conversations";
import { authorOf } from "../previews";
import type { Conversation } from "../types";

/** Reads the chat's own record anew: its kind, what is pinned, who has to answer. A failure changes nothing. */
export async function refreshChat(conversation: Conversation): Promise<void> {
  const record = await api.getChat(conversation.chatId).catch(() => null);
  if (record?.id) conversation.describe(record);
}

/** Who wrote a message that isn't held; undefined when the server has none of that name. */
export async function askAuthor(chatId: string, messageId: string): Promise<string | undefined> {
  const { messages } = await api.syncMessages(chatId, { around: messageId, limit: 1 });
  const found = messages.find(({ id }) => id === messageId);
  return found && authorOf(found);
}

/** Puts a message above the chat for everybody, or takes it away. */
export async function pinMessage(chatId: string, messageId: string, isPinned: boolean): Promise<void> {
  const { pinned_message } = await api.pinMessage(messageId, isPinned);
  const { record, describe } = conversationOf(chatId);
  const held = record.get();
  if (held) describe({ ...held, pinned_message });
}
