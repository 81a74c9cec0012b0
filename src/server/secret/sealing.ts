import { fromBase64, toBase64 } from "@/platform/base64";
import type { TextEntity } from "@/server/api/records";
import { randomBytes, toUtf8 } from "./bytes";
import type { EncryptedFile, SecretMediaMeta, SecretPayload } from "./types";

const NONCE_BYTES = 12;
const FILE_KEY_BYTES = 32;
const UNKNOWN_TYPE = "application/octet-stream";

/** Encrypts a value's JSON text: base64 of a fresh nonce and the cipher text. */
export async function sealJson(key: CryptoKey, value: unknown): Promise<string> {
  const iv = randomBytes(NONCE_BYTES);
  const sealed = await crypto.subtle.encrypt({ name: "AES-GCM", iv }, key, toUtf8(JSON.stringify(value)));
  const whole = new Uint8Array(NONCE_BYTES + sealed.byteLength);
  whole.set(iv);
  whole.set(new Uint8Array(sealed), NONCE_BYTES);
  return toBase64(whole);
}

/** Fails with a wrong key and on any damage. */
export async function openJson(key: CryptoKey, cipher: string): Promise<unknown> {
  const whole = fromBase64(cipher);
  const iv = whole.subarray(0, NONCE_BYTES);
  const plain = await crypto.subtle.decrypt({ name: "AES-GCM", iv }, key, whole.subarray(NONCE_BYTES));
  return JSON.parse(new TextDecoder().decode(plain));
}

export const encryptPayload = (key: CryptoKey, payload: SecretPayload): Promise<string> =>
  sealJson(key, payload);

/** The other side wrote the list: an entry that isn't a range would break drawing or shortening the text. */
const isEntity = (value: unknown): value is TextEntity => {
  const { type, offset, length } = (value ?? {}) as Partial<TextEntity>;
  return typeof type === "string" && Number.isInteger(offset) && Number.isInteger(length);
};

/** The message, or null when it can't be opened with this key. */
export async function decryptPayload(key: CryptoKey, cipher: string): Promise<SecretPayload | null> {
  try {
    const payload = (await openJson(key, cipher)) as Partial<SecretPayload> | null;
    if (typeof payload?.t !== "string") return null;
    return { ...payload, t: payload.t, e: Array.isArray(payload.e) ? payload.e.filter(isEntity) : [] };
  } catch {
    return null;
  }
}

/** Encrypts a file with a key of its own, which travels inside the message. */
export async function encryptFile(file: Blob): Promise<EncryptedFile> {
  const rawKey = randomBytes(FILE_KEY_BYTES);
  const iv = randomBytes(NONCE_BYTES);
  const key = await crypto.subtle.importKey("raw", rawKey, "AES-GCM", false, ["encrypt"]);
  const sealed = await crypto.subtle.encrypt({ name: "AES-GCM", iv }, key, await file.arrayBuffer());
  return { blob: new Blob([sealed], { type: UNKNOWN_TYPE }), key: toBase64(rawKey), iv: toBase64(iv) };
}

/**
 * The sender names the type, and an address of the page's own with a document behind it could run its scripts. A
 * drawing ("image/svg+xml") is such a document, too.
 */
const safeType = (mime = ""): string =>
  /^(image|audio|video)\/[\w.-]+(;|$)/i.test(mime) ? mime : UNKNOWN_TYPE;

/** Fails with a wrong key and on any damage. */
export async function decryptFile(
  bytes: ArrayBuffer,
  { key: rawKey, iv, mime }: Pick<SecretMediaMeta, "key" | "iv"> & { mime?: string },
): Promise<Blob> {
  const key = await crypto.subtle.importKey("raw", fromBase64(rawKey), "AES-GCM", false, ["decrypt"]);
  const plain = await crypto.subtle.decrypt({ name: "AES-GCM", iv: fromBase64(iv) }, key, bytes);
  return new Blob([plain], { type: safeType(mime) });
}
