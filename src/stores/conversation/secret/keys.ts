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

/** Invites somebody into a secret chat; gives its id. Fails with a text for the user. */
export async function startSecretChat(peerId: string): Promise<string> {
  const secrets = await loadSupported();
  const { priv, pub } = await secrets.newKeyPair();
  const chat = await api.createSecretChat(peerId, pub, deviceId());
  if (!chat.id) throw new Error(translate("Не удалось создать"));
  try {
    await secrets.rememberPending(chat.id, priv, pub);
  } catch {
    // a full disk, or a private window that stores no keys: nobody could ever read this chat
    await api.deleteChat(chat.id).catch(() => {});
    throw new Error(translate("Не удалось создать"));
  }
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
  const kept = await secrets.rememberPending(chatId, priv, pub);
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
