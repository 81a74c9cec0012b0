import { conversationOf } from "../conversations";
import { rowsIn } from "../rows-by-key";
import { applyDecryptedPayload, decryptedPayloads, secretMediaCache, secretMediaFields } from "./payloads";

/** Decrypted files in memory, some of 50 MB each. Those of open chats are on the screen, and stay even beyond this. */
const MOST_BYTES = 200 * 1024 ** 2;

interface HeldFile {
  chatId: string;
  url: string;
  bytes: number;
}

/** Decrypted files by their keys; those of the chat that was left longest ago come first. */
const files = new Map<string, HeldFile>();
const openChats = new Set<string>();

type Description = Parameters<typeof secretMediaFields>[0];

/** Keeps an opened file in memory, for other windows and the player. From now on its address is ours. */
export function keepSecretFile(chatId: string, key: string, media: Description, url: string): void {
  secretMediaCache.set(key, secretMediaFields(media, url));
  files.set(key, { chatId, url, bytes: media.size ?? 0 });
}

/** Holds the files of a chat that somebody looks at, until undone; then the oldest others make room. */
export function holdSecretFiles(chatId: string): () => void {
  openChats.add(chatId);
  return () => {
    openChats.delete(chatId);
    for (const [key, file] of [...files]) {
      if (file.chatId !== chatId) continue;
      files.delete(key);
      files.set(key, file);
    }
    dropSecretFiles();
  };
}

function dropSecretFiles(): void {
  let total = 0;
  for (const { bytes } of files.values()) total += bytes;
  const left = new Set<string>();
  for (const [key, { chatId, url, bytes }] of files) {
    if (total <= MOST_BYTES) break;
    if (openChats.has(chatId)) continue;
    total -= bytes;
    files.delete(key);
    secretMediaCache.delete(key);
    URL.revokeObjectURL(url);
    left.add(chatId);
  }
  for (const chatId of left) forgetAddresses(chatId);
}

/** Marks rows whose files were dropped, so that the next window opens them anew. */
function forgetAddresses(chatId: string): void {
  const conversation = conversationOf(chatId);
  const payloadOf = (cipher: string | null | undefined) => decryptedPayloads.get(cipher ?? "");
  const rows = rowsIn(conversation.list.get()).filter(({ cipher, delivery }) => {
    const key = payloadOf(cipher)?.m?.key;
    return !delivery && key !== undefined && !secretMediaCache.has(key);
  });
  conversation.change(
    rows.map(({ _key }) => _key),
    (row) => applyDecryptedPayload(row, payloadOf(row.cipher) ?? null),
  );
}
