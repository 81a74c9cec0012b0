import { fromBase64, toBase64 } from "@/platform/base64";
import { TRANSFER_KEY_LABEL } from "./constants";
import { deriveSharedKey, makeKeyPair, sha256 } from "./deriving";
import { isDerived, readKeyRecords, type SecretKeyRecord, storeKeyRecord } from "./keyStore";
import { openJson, sealJson } from "./sealing";
import type { ChatKeyExport, ExportedChatKey, KeyPair } from "./types";

const CHAT_KEY_BYTES = 32;

/** A pair for one transfer between two devices of the same person; never stored. */
export const transferKeyPair = (): Promise<KeyPair> => makeKeyPair();

const deriveTransferKey = (transferId: string, own: CryptoKey, peerPub: string): Promise<CryptoKey> =>
  deriveSharedKey(own, peerPub, { salt: transferId, label: TRANSFER_KEY_LABEL, extractable: false });

/** Six digits that must be the same on both screens, or somebody stands between them. */
export async function transferCode(pub: string): Promise<string> {
  const digest = await sha256(fromBase64(pub));
  const number = new DataView(digest.buffer).getUint32(0);
  return String(number % 1_000_000).padStart(6, "0");
}

/** Every chat key of this device. Never fails: a store that can't be read has none. */
export async function exportChatKeys(): Promise<ChatKeyExport> {
  const records = await readKeyRecords().catch((): SecretKeyRecord[] => []);
  const derived = records.filter(isDerived);
  const exports = await Promise.allSettled(
    derived.map(async ({ chatId, myPub, fp, key }) => {
      const raw = toBase64(await crypto.subtle.exportKey("raw", key));
      return { chatId, myPub, fp, raw };
    }),
  );
  const keys = exports.flatMap((one) => (one.status === "fulfilled" ? [one.value] : []));
  return { keys, skipped: derived.length - keys.length };
}

async function importChatKey({ chatId, myPub, fp, raw }: ExportedChatKey): Promise<boolean> {
  const bytes = fromBase64(raw);
  const isWhole = [chatId, myPub, fp].every((text) => typeof text === "string" && text !== "");
  if (!isWhole || bytes.length !== CHAT_KEY_BYTES) throw new Error("Not a chat key");
  const key = await crypto.subtle.importKey("raw", bytes, "AES-GCM", true, ["encrypt", "decrypt"]);
  return storeKeyRecord({ chatId, myPub, key, fp }, (current) => !isDerived(current));
}

/** Stores the keys of chats that have none here; gives their number. Damaged entries are left out. */
export async function importChatKeys(entries: readonly ExportedChatKey[]): Promise<number> {
  let imported = 0;
  for (const entry of entries) {
    if (await importChatKey(entry).catch(() => false)) imported += 1;
  }
  return imported;
}

/** Encrypts keys so that only the device with the other private half can open them. */
export async function sealKeys(
  transferId: string,
  own: CryptoKey,
  peerPub: string,
  entries: readonly ExportedChatKey[],
): Promise<string> {
  return sealJson(await deriveTransferKey(transferId, own, peerPub), entries);
}

/** Fails with a wrong key and on any damage. */
export async function openKeys(
  transferId: string,
  own: CryptoKey,
  peerPub: string,
  blob: string,
): Promise<ExportedChatKey[]> {
  const entries = await openJson(await deriveTransferKey(transferId, own, peerPub), blob);
  return Array.isArray(entries) ? entries : [];
}
