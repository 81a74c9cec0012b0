import { after } from "@/platform/cleanup";
import { createStore } from "@/platform/store";
import { api } from "@/server/api";
import type { Message } from "@/server/api/records";
import { readMessages, writeMessages } from "@/server/cache";
import { readDraft, saveDraft } from "@/stores/drafts";
import { mergeRows, type Row, settleRow } from "./rows";

const DRAFT_DELAY_MS = 400;
const PATIENCE_MS = 30_000;
/** More would take too long to draw. */
const MOST_CACHED = 100;
const MOST_HELD = 40;

/** One chat's newest messages and unsent text; both outlive the window that shows them. */
export class Feed {
  /** null until something is known. */
  readonly rows = createStore<readonly Row[] | null>(null);
  readonly text;
  #since: string | undefined;
  /** When the server last told what is new, ms since the epoch. */
  #syncedAt = 0;
  #hasMore = false;
  #running: Promise<void> | null = null;
  #isAnotherWanted = false;
  #sending: Promise<unknown> = Promise.resolve();

  constructor(
    readonly chatId: string,
    readonly userId: string,
  ) {
    this.text = createStore(readDraft(chatId));
    let stopSaving = () => {};
    this.text.subscribe(() => {
      stopSaving();
      stopSaving = after(DRAFT_DELAY_MS, () => saveDraft(chatId, this.text.get()));
    });
  }

  /** Whether the last news are so old; a try that failed brought none. */
  isOlderThan = (ms: number): boolean => !this.#running && Date.now() - this.#syncedAt >= ms;

  /** One at a time, and one more when something happens meanwhile. */
  async sync(): Promise<void> {
    if (this.#running) {
      this.#isAnotherWanted = true;
      return;
    }
    this.#isAnotherWanted = false;
    // the next event or timer tries again; a request on a dead connection may never end
    let stopWaiting = () => {};
    const tooLong = new Promise<void>((resolve) => {
      stopWaiting = after(PATIENCE_MS, resolve);
    });
    this.#running = Promise.race([this.#read().catch(() => {}), tooLong]);
    await this.#running;
    stopWaiting();
    this.#running = null;
    if (this.#isAnotherWanted) void this.sync();
  }

  async #read(): Promise<void> {
    if (!this.rows.get()) {
      const cached = await readMessages(this.chatId);
      if (cached) {
        this.#since = cached.syncedAt;
        this.#hasMore = cached.hasMore || cached.messages.length > MOST_CACHED;
        this.rows.set((held) => [...cached.messages.slice(-MOST_CACHED), ...(held ?? [])]);
      }
    }
    const since = this.#since;
    const reply = await api.syncMessages(this.chatId, since ? { since } : { limit: 50 });
    this.#syncedAt = Date.now();
    if (!since) this.#hasMore = reply.has_more;
    this.#since = reply.now;
    const isNews = !this.rows.get() || reply.messages.length > 0 || reply.deleted.length > 0;
    if (isNews) this.rows.set((rows) => mergeRows(rows ?? [], reply.messages, reply.deleted));
    const sent = (this.rows.get() ?? []).filter(({ pending }) => !pending);
    void writeMessages(
      this.chatId,
      sent.map(({ pending: _, ...row }) => row),
      reply.now,
      this.#hasMore,
    );
  }

  /** Shows the text at once; when it can't be sent it goes back to where it was written. */
  async send(content: string): Promise<void> {
    const id = `pending-${Date.now()}-${Math.random().toString(36).slice(2, 7)}`;
    const created_at = new Date().toISOString();
    const copy: Row = { id, _key: id, pending: true, sender_id: this.userId, content, created_at };
    this.rows.set((rows) => [...(rows ?? []), copy]);
    // one after another, or two quick ones could change places
    const sending = this.#sending.then(() => api.sendMessage({ chat: this.chatId, content }));
    this.#sending = sending.catch(() => {});
    try {
      const sent = await sending;
      if (sent.id) this.rows.set((rows) => settleRow(rows ?? [], id, sent as Message));
      else void this.sync();
    } catch (error) {
      // gone from the list: the message has arrived, only the answer got lost
      if (!this.rows.get()?.some((row) => row.id === id)) return;
      this.rows.set((rows) => (rows ?? []).filter((row) => row.id !== id));
      this.text.set((text) => [content, text].filter(Boolean).join("\n"));
      throw error;
    }
  }

  /** Loads everything from an older message on. */
  async reach(messageId: string): Promise<void> {
    let page = await api.syncMessages(this.chatId, { around: messageId, limit: 60 });
    const found = [...page.messages];
    const oldest = this.rows.get()?.[0]?.created_at ?? "";
    while (page.has_newer && found.length > 0 && found.at(-1)!.created_at < oldest) {
      page = await api.syncMessages(this.chatId, { after: found.at(-1)!.created_at, limit: 200 });
      found.push(...page.messages);
    }
    this.rows.set((rows) => mergeRows(rows ?? [], found));
  }
}

const feeds = new Map<string, Feed>();

export function feedOf(chatId: string, userId: string): Feed {
  const feed = feeds.get(chatId) ?? new Feed(chatId, userId);
  feeds.delete(chatId);
  feeds.set(chatId, feed);
  const [oldest] = feeds.keys();
  if (feeds.size > MOST_HELD && oldest) feeds.delete(oldest);
  return feed;
}
