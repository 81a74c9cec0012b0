import type { SecretSession } from "@/server/api/records";
import { toUtf8 } from "./bytes";
import { CHAT_KEY_LABEL, VERIFICATION_EMOJI } from "./constants";
import { deriveSharedKey, makeKeyPair, sha256 } from "./deriving";
import { isDerived, moveKeyRecord, readKeyRecord, type SecretKeyRecord, storeKeyRecord } from "./keyStore";
import type { ChatKey, KeyPair } from "./types";

export function secretSupported(): boolean {
  return (
    globalThis.crypto?.subtle !== undefined &&
    globalThis.isSecureContext !== false &&
    typeof indexedDB !== "undefined"
  );
}

export const newKeyPair = (): Promise<KeyPair> => makeKeyPair();

/**
 * Stores the own half of the key for a chat that has no id yet. Done before anybody is invited: the answer with the id
 * may be lost, and without the half the chat could never be read. It is found again by the public key.
 */
export const rememberInvitation = (priv: CryptoKey, pub: string): Promise<string> =>
  rememberPending(pub, priv, pub);

/**
 * Stores the own half of a chat's key and gives the public key to send to the server: that of the half stored
 * first. The server may hold it already, from a try whose answer was lost or from another tab, and with a later
 * half the chat could never be read here.
 */
export async function rememberPending(chatId: string, priv: CryptoKey, pub: string): Promise<string> {
  let kept = pub;
  await storeKeyRecord({ chatId, priv, myPub: pub }, (current) => {
    kept = current?.myPub ?? pub;
    return !current;
  });
  return kept;
}

/** The public keys that the two agreed upon, the user's own first. */
const keysOf = ({ initiator_id, initiator_pub, responder_pub }: SecretSession, userId: string) =>
  initiator_id === userId ? [initiator_pub, responder_pub] : [responder_pub, initiator_pub];

/** The chat's record, also where only the session tells which invitation has become this chat. */
async function findRecord(chatId: string, ownPub?: string | null): Promise<SecretKeyRecord | undefined> {
  const record = await readKeyRecord(chatId);
  if (record || !ownPub || !(await readKeyRecord(ownPub))) return record;
  await moveKeyRecord(ownPub, chatId);
  return readKeyRecord(chatId);
}

/**
 * Whether this device holds the chat's key or its own half of it. Given the session, a half counts only while the chat
 * has no other: another device of the user may have been the one to accept.
 */
export async function hasLocalHalf(
  chatId: string,
  session?: SecretSession | null,
  userId = "",
): Promise<boolean> {
  try {
    const agreed = session && keysOf(session, userId)[0];
    const record = await findRecord(chatId, agreed);
    return record !== undefined && (!agreed || agreed === record.myPub);
  } catch {
    return false;
  }
}

async function chatFingerprint(chatId: string, ownPub: string, peerPub: string): Promise<string> {
  const digest = await sha256(toUtf8([chatId, ...[ownPub, peerPub].sort()].join("|")));
  const hex = Array.from(digest.subarray(0, 16), (byte) => byte.toString(16).padStart(2, "0")).join("");
  return hex.toUpperCase().replace(/(.{4})(?=.)/g, "$1 ");
}

/** The chat's key on this device; null when it has none. */
export async function chatKey(
  chatId: string,
  session: SecretSession | null | undefined,
  userId: string,
): Promise<ChatKey | null> {
  if (!session || !secretSupported()) return null;
  const [ownPub, peerPub] = keysOf(session, userId);
  const record = await findRecord(chatId, ownPub).catch(() => undefined);
  if (!record) return null;
  if (isDerived(record)) return { key: record.key, fp: record.fp };

  if (session.state !== "active" || !peerPub || ownPub !== record.myPub) return null;

  const key = await deriveSharedKey(record.priv, peerPub, {
    salt: chatId,
    label: CHAT_KEY_LABEL,
    extractable: true,
  });
  const fp = await chatFingerprint(chatId, ownPub, peerPub);
  // only over the pending half: where it is gone the keys were wiped meanwhile
  await storeKeyRecord(
    { chatId, myPub: ownPub, key, fp },
    (current) => current !== undefined && !isDerived(current),
  );
  return { key, fp };
}

/** The fingerprint as eight signs that two people can compare at a glance. */
export function fingerprintEmoji(fingerprint: string): string {
  const bytes = fingerprint.replace(/\s/g, "").match(/../g) ?? [];
  return bytes
    .slice(0, 8)
    .map((hex) => VERIFICATION_EMOJI[Number.parseInt(hex, 16) % VERIFICATION_EMOJI.length])
    .join(" ");
}
