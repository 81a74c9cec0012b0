import { api } from "@/server/api";
import type { TextEntity } from "@/server/api/records";
import { conversationOf } from "./conversations";
import { outbox } from "./outbox";
import { editSealed } from "./secret/editing";

/** Changes an own message, also one whose sending has no answer yet. Fails when the server doesn't take it. */
export async function editMessage(
  chatId: string,
  key: string,
  { text, entities }: { text: string; entities: readonly TextEntity[] },
): Promise<void> {
  // it hasn't gone out yet, or nobody knows
  if (outbox.change(chatId, key, { text, entities })) return;
  const conversation = conversationOf(chatId);
  const kind = conversation.kind.get();
  if (kind === "secret") return editSealed(chatId, key, { text, entities });
  const id = await conversation.serverId(key);
  // in a chat that may be secret the words would go out in the clear
  if (!id || kind === null) throw new Error("There is no message that could be changed");
  const content = text || null;
  const reply = await api.editMessage(id, text, [...entities]);
  conversation.change(key, (row) => ({
    ...row,
    ...reply,
    content,
    entities: [...entities],
    is_edited: true,
  }));
}
