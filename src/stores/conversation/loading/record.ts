import { api } from "@/server/api";
import type { Conversation } from "../types";

/** Reads the chat's own record anew: its kind, what is pinned, who has to answer. A failure changes nothing. */
export async function refreshRecord(conversation: Conversation): Promise<void> {
  const record = await api.getChat(conversation.chatId).catch(() => null);
  if (record?.id) conversation.describe(record);
}
