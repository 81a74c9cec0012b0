import { api } from "@/server/api";
import { ApiError } from "@/server/http";
import type { SecretChats } from "@/server/secret";

/** The other device, as the server knows it. */
export interface Receiver {
  id: string;
  pub: string;
  /** What its screen must show, too. */
  digits: string;
  /** The scanned picture holds the same key: the server can't have put another one in its place. */
  isChecked: boolean;
}

/** The key behind a link's "#"; undefined without one. A damaged one stays as it is and matches none. */
export function keyInLink(fragment: string): string | undefined {
  const text = fragment.replace(/^#/, "");
  if (!text) return undefined;
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

export async function findReceiver(
  secret: SecretChats,
  codeOrId: string,
  expectedPub?: string,
): Promise<Receiver> {
  const { id, pub } = await api.lookupKeyTransfer(codeOrId);
  if (!id || !pub) throw new ApiError("Сеанс не найден");
  if (expectedPub !== undefined && expectedPub !== pub) {
    throw new ApiError("Ключ в QR не совпадает с сеансом — перенос отменён");
  }
  return { id, pub, digits: await secret.transferCode(pub), isChecked: expectedPub !== undefined };
}

export interface Sent {
  count: number;
  /** Keys that this device can't hand over. */
  skipped: number;
}

/** Seals the keys for the other device and sends them: of one chat or of all. */
export async function sendKeys(
  secret: SecretChats,
  { id, pub }: Receiver,
  chatId: string | null,
): Promise<Sent> {
  const all = await secret.exportChatKeys();
  const keys = chatId ? all.keys.filter((key) => key.chatId === chatId) : all.keys;
  const own = await secret.transferKeyPair();
  const blob = await secret.sealKeys(id, own.priv, pub, keys);
  await api.sendKeyTransferBlob(
    id,
    blob,
    own.pub,
    keys.map((key) => key.chatId),
  );
  return { count: keys.length, skipped: chatId ? 1 - keys.length : all.skipped };
}
