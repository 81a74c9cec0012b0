import { api } from "@/server/api";
import type { TextEntity } from "@/server/api/records";
import { conversationOf } from "./conversations";
import { editSealed } from "./secret/editing";

/** Changes an own message that the server has. Fails when it doesn't take it. */
export async function changeSent(
  chatId: string,
  key: string,
  { text, entities }: { text: string; entities: readonly TextEntity[] },
): Promise<void> {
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
