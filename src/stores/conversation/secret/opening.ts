import { Cleanup } from "@/platform/cleanup";
import { appLog } from "@/platform/log";
import { api, mediaUrl } from "@/server/api";
import { loadSecretChats, type SecretMediaMeta } from "@/server/secret";
import { allHeldRows, conversationOf } from "../conversations";
import { rowsIn } from "../rows-by-key";
import type { Conversation, Row } from "../types";
import { secretAccessOf } from "./access";
import { holdSecretFiles, keepSecretFile } from "./files";
import { applyDecryptedPayload, decryptedPayloads } from "./payloads";

/** Files on their way, by their key. */
const loading = new Map<string, Promise<boolean>>();

async function fetchSealed(url: string): Promise<ArrayBuffer> {
  const { cachedCipherFile, storeCipherFile } = await loadSecretChats();
  const cached = await cachedCipherFile(url);
  if (cached) return cached;
  const reply = await fetch(url.startsWith("s3://") ? await api.signMedia(url) : mediaUrl(url));
  if (!reply.ok) throw new Error(`The file's server answered ${reply.status}`);
  const bytes = await reply.arrayBuffer();
  void storeCipherFile(url, bytes);
  return bytes;
}

async function openFile(chatId: string, url: string, meta: SecretMediaMeta): Promise<boolean> {
  try {
    const { decryptFile } = await loadSecretChats();
    const file = await decryptFile(await fetchSealed(url), meta);
    keepSecretFile(chatId, meta.key, meta, URL.createObjectURL(file));
    return true;
  } catch (error) {
    appLog.warn(`a secret file can't be opened: ${error instanceof Error ? error.name : "unknown"}`);
    return false;
  }
}

/** Brings a file and opens it, once for all who want it; false when that fails. */
function openSecretMedia(chatId: string, url: string, meta: SecretMediaMeta): Promise<boolean> {
  let running = loading.get(meta.key);
  if (!running) {
    running = openFile(chatId, url, meta).finally(() => loading.delete(meta.key));
    loading.set(meta.key, running);
  }
  return running;
}

const MOST_TEXTS = 2000;
let droppedAt = MOST_TEXTS;

/** Removes decrypted texts from memory that belong to no row any more. */
export function dropUnusedTexts(): void {
  if (decryptedPayloads.size <= droppedAt) return;
  const held = new Set(allHeldRows().map(({ cipher }) => cipher));
  for (const cipher of decryptedPayloads.keys()) if (!held.has(cipher)) decryptedPayloads.delete(cipher);
  // not again before the number has doubled: looking through all rows takes long
  droppedAt = Math.max(MOST_TEXTS, 2 * decryptedPayloads.size);
}

async function decryptAll(key: CryptoKey, rows: readonly Row[]): Promise<void> {
  const { decryptPayload } = await loadSecretChats();
  await Promise.all(
    rows.map(async ({ cipher }) => {
      decryptedPayloads.set(cipher!, await decryptPayload(key, cipher!));
    }),
  );
  dropUnusedTexts();
}

/** Reads the sealed messages of a chat as they come. */
class Opener {
  /** Sealed texts that are being read. */
  readonly #reading = new Set<string>();

  constructor(
    private readonly conversation: Conversation,
    private readonly keyOf: () => CryptoKey | undefined,
  ) {}

  decryptLoadedMessages = (): void => {
    const key = this.keyOf();
    const list = this.conversation.list.get();
    if (!key || !list) return;
    const sealed = list.order
      .flatMap((each) => list.byKey.get(each) ?? [])
      .filter(({ cipher, opened }) => cipher && opened?.cipher !== cipher);
    // texts decrypted before show in the same frame, without flashing up as encrypted
    this.#show(sealed.filter(({ cipher }) => decryptedPayloads.has(cipher!)));
    const unread = sealed.filter(({ cipher }) => {
      return !decryptedPayloads.has(cipher!) && !this.#reading.has(cipher!);
    });
    if (unread.length > 0) void this.#read(key, unread);
  };

  /** Asks again for files that didn't load the last time the chat was open. */
  retryMedia = (): void => {
    const rows = rowsIn(this.conversation.list.get());
    this.#show(rows.filter(({ opened }) => opened?.cipher && opened.state !== "ready"));
  };

  async #read(key: CryptoKey, rows: readonly Row[]): Promise<void> {
    for (const { cipher } of rows) this.#reading.add(cipher!);
    try {
      await decryptAll(key, rows);
      this.decryptLoadedMessages();
    } catch {
      // the code of the keys didn't load: the next message asks again
    } finally {
      for (const { cipher } of rows) this.#reading.delete(cipher!);
    }
  }

  #show(rows: readonly Row[]): void {
    if (rows.length === 0) return;
    this.conversation.change(
      rows.map(({ _key }) => _key),
      (row) => applyDecryptedPayload(row, decryptedPayloads.get(row.cipher ?? "") ?? null),
    );
    // the newest files first: they are on the screen
    for (const { _key } of rows.toReversed()) void this.#bring(_key);
  }

  async #bring(key: string): Promise<void> {
    const row = this.conversation.list.get()?.byKey.get(key);
    const media = decryptedPayloads.get(row?.cipher ?? "")?.m;
    if (row?.opened?.state !== "loading" || !media || !row.file_url) return;
    const isOpen = await openSecretMedia(this.conversation.chatId, row.file_url, media);
    this.conversation.change(key, (now) => {
      const payload = decryptedPayloads.get(now.cipher ?? "");
      // edited while its file was loading: the newer text is opened by itself
      if (!payload || now.opened?.cipher !== now.cipher) return now;
      const next = applyDecryptedPayload(now, payload);
      return isOpen ? next : { ...next, opened: { ...next.opened!, state: "error" } };
    });
  }
}

/** Keeps the messages of a secret chat readable for as long as a window shows it, until undone. */
export function openSecretMessages(chatId: string): () => void {
  const conversation = conversationOf(chatId);
  const { state, follow } = secretAccessOf(chatId);
  const opener = new Opener(conversation, () => state.get()?.key?.key);
  const cleanup = new Cleanup();
  cleanup.add(conversation.list.subscribe(opener.decryptLoadedMessages));
  cleanup.add(state.subscribe(opener.decryptLoadedMessages));
  cleanup.add(follow());
  cleanup.add(holdSecretFiles(chatId));
  opener.retryMedia();
  opener.decryptLoadedMessages();
  return () => cleanup.run();
}
