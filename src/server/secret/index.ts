export type {
  ChatKey,
  ChatKeyExport,
  EncryptedFile,
  ExportedChatKey,
  ImageThumb,
  KeyPair,
  SecretMediaMeta,
  SecretPayload,
} from "./types";

/** The operations of secret chats: keys, payloads, files, comparison and transfer. */
export type SecretChats = typeof import("./operations");

/** Loads the cryptography on first use; most sessions never open a secret chat. */
export const loadSecretChats = (): Promise<SecretChats> => import("./operations");
