import { fromBase64, toBase64 } from "@/platform/base64";
import { type Bytes, toUtf8 } from "./bytes";
import type { KeyPair } from "./types";

const CURVE = { name: "ECDH", namedCurve: "P-256" } as const;

/** A fresh pair; its private half can derive keys but never be read. */
export async function makeKeyPair(): Promise<KeyPair> {
  const { privateKey, publicKey } = await crypto.subtle.generateKey(CURVE, false, ["deriveBits"]);
  return { priv: privateKey, pub: toBase64(await crypto.subtle.exportKey("raw", publicKey)) };
}

/** The key that only the holders of the two private halves can make. */
export async function deriveSharedKey(
  own: CryptoKey,
  peerPub: string,
  { salt, label, extractable }: { salt: string; label: string; extractable: boolean },
): Promise<CryptoKey> {
  const peer = await crypto.subtle.importKey("raw", fromBase64(peerPub), CURVE, false, []);
  const shared = await crypto.subtle.deriveBits({ name: "ECDH", public: peer }, own, 256);
  const material = await crypto.subtle.importKey("raw", shared, "HKDF", false, ["deriveKey"]);
  return crypto.subtle.deriveKey(
    { name: "HKDF", hash: "SHA-256", salt: toUtf8(salt), info: toUtf8(label) },
    material,
    { name: "AES-GCM", length: 256 },
    extractable,
    ["encrypt", "decrypt"],
  );
}

export async function sha256(bytes: Bytes): Promise<Bytes> {
  return new Uint8Array(await crypto.subtle.digest("SHA-256", bytes));
}
