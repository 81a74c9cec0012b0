import { deviceId } from "@/platform/device";
import { translate } from "@/platform/i18n";
import { api } from "@/server/api";
import { loadSecretChats, type SecretChats } from "@/server/secret";
import { conversationOf } from "../conversations";
import { refreshChat } from "../loading/record";
import { secretAccessOf } from "./access";

async function loadSupported(): Promise<SecretChats> {
  const secrets = await loadSecretChats();
  if (!secrets.secretSupported()) throw new Error(translate("Это устройство не поддерживает шифрование"));
  return secrets;
}

/** What an engine says of a key that it can't store helps nobody: without a text the caller's own is shown. */
const refuseToStore = (): never => {
  throw new Error();
};

/** Invites somebody into a secret chat; gives its id. Fails with a text for the user. */
export async function startSecretChat(peerId: string): Promise<string> {
  const secrets = await loadSupported();
  const { priv, pub } = await secrets.newKeyPair();
  await secrets.rememberInvitation(priv, pub).catch(refuseToStore);
  const chat = await api.createSecretChat(peerId, pub, deviceId());
  if (!chat.id) throw new Error(translate("Не удалось создать"));
  conversationOf(chat.id).describe({ ...chat, id: chat.id });
  return chat.id;
}

/**
 * Accepts the invitation on this device. This device's half of the key stays even after a failure: maybe only the
 * answer was lost, and the next try must send the same half.
 */
export async function acceptSecretChatHere(chatId: string): Promise<void> {
  const secrets = await loadSupported();
  const { priv, pub } = await secrets.newKeyPair();
  const kept = await secrets.rememberPending(chatId, priv, pub).catch(refuseToStore);
  try {
    await api.acceptSecretChat(chatId, kept, deviceId());
  } finally {
    await refreshChat(conversationOf(chatId));
    await secretAccessOf(chatId).lookAgain();
  }
}

export async function declineSecretChatHere(chatId: string): Promise<void> {
  await api.declineSecretChat(chatId).catch(() => {}); // whatever became of it, the record read next tells
  await refreshChat(conversationOf(chatId));
}
