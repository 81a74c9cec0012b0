import type { TextEntity } from "@/server/api/records";

/** A media file of a secret chat, as its encrypted message describes it. */
export interface SecretMediaMeta {
  k: "image" | "video" | "audio" | "file" | "voice" | "round";
  mime: string;
  name: string;
  w?: number | null;
  h?: number | null;
  /** Base64 of a small JPEG. */
  th?: string | null;
  dur?: number;
  mi?: boolean;
  fl?: boolean;
  key: string;
  iv: string;
  /** Bytes of the plain file. */
  size: number;
}

/** The plain text of a secret message. */
export interface SecretPayload {
  t: string;
  e: TextEntity[];
  q?: unknown;
  m?: SecretMediaMeta;
}

export interface KeyPair {
  priv: CryptoKey;
  /** Base64 of the uncompressed point. */
  pub: string;
}

export interface ChatKey {
  key: CryptoKey;
  /** Both members read the same fingerprint. */
  fp: string;
}

export interface EncryptedFile {
  blob: Blob;
  key: string;
  iv: string;
}

export interface ImageThumb {
  /** Base64 of a small JPEG. */
  th: string;
  /** Size of the image itself. */
  w: number;
  h: number;
}

/** A chat's key on its way to another device of the same person. */
export interface ExportedChatKey {
  chatId: string;
  myPub: string;
  fp: string;
  raw: string;
}

export interface ChatKeyExport {
  keys: ExportedChatKey[];
  /** Keys that this device can't hand over. */
  skipped: number;
}
