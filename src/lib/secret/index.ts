// Placeholder until the cryptography is built: the door's names and types stand.
import type { SecretSession, TextEntity } from "@/lib/api/records";

export interface SecretMediaMeta {
  k: "image" | "video" | "audio" | "file" | "voice" | "round";
  mime: string;
  name: string;
  w?: number | null;
  h?: number | null;
  th?: string | null;
  dur?: number;
  mi?: boolean;
  fl?: boolean;
  key: string;
  iv: string;
  size: number;
}

export interface SecretPayload {
  t: string;
  e: TextEntity[];
  q?: unknown;
  m?: SecretMediaMeta;
}

/** The operations of the cryptography module that other services call; it loads on first use. */
export interface SecretChats {
  chatKey(
    chatId: string,
    session: SecretSession | null | undefined,
    userId: string,
  ): Promise<{ key: CryptoKey; fp: string } | null>;
  hasLocalHalf(chatId: string): Promise<boolean>;
  decryptPayload(key: CryptoKey, cipher: string): Promise<SecretPayload | null>;
  encryptPayload(key: CryptoKey, payload: SecretPayload): Promise<string>;
  wipeSecretKeys(): Promise<void>;
}

export const loadSecretChats = async (): Promise<SecretChats> => {
  throw new Error("not built yet");
};
