/*
 * Replaces the text of a sealed message by sealing its whole payload again under a new cipher. The
 * earlier payload comes from memory or is decrypted, and the row changes only after the server has
 * accepted the edit.
 */
import { api } from "@/server/api";
import type { TextEntity } from "@/server/api/records";
import { loadSecretChats } from "@/server/secret";
import { conversationOf } from "../conversations";
import { requireKey } from "./access";
import { seal } from "./couriers";
import { decryptedPayloads } from "./payloads";

/** Changes the words of an own sealed message. Its file and its quote stay: their keys are nowhere else. */
export async function editSealed(
  chatId: string,
  key: string,
  { text, entities }: { text: string; entities: readonly TextEntity[] },
): Promise<void> {
  const conversation = conversationOf(chatId);
  const id = await conversation.serverId(key);
  // Read after the wait above, so that it is the cipher the row has now.
  const cipher = conversation.rowOf(key)?.cipher;
  if (!id || !cipher) throw new Error("There is no message that could be changed");
  const { decryptPayload } = await loadSecretChats();
  // A null kept from a failed opening leads to another try here, just like a missing entry.
  const payload = decryptedPayloads.get(cipher) ?? (await decryptPayload(await requireKey(chatId), cipher));
  if (!payload) throw new Error("What can't be read can't be changed");
  const changed = await seal(chatId, { ...payload, t: text, e: [...entities] });
  const reply = await api.editSecretMessage(id, changed);
  // The new cipher differs from the opened one, so an open window reads the row again, from the
  // payload that seal has kept.
  conversation.change(key, (row) => ({ ...row, ...reply, cipher: changed, is_edited: true }));
}
