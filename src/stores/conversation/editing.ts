import type { TextEntity } from "@/server/api/records";
import { changeSent } from "./changing";
import { outbox } from "./outbox";

/** Changes an own message, wherever it is by now. Fails when the server has it and doesn't take the change. */
export async function editMessage(
  chatId: string,
  key: string,
  words: { text: string; entities: readonly TextEntity[] },
): Promise<void> {
  if (!outbox.change(chatId, key, words)) await changeSent(chatId, key, words);
}
