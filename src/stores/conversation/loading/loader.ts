import { nextPaint } from "@/platform/after-paint";
import { appLog, describeLogValue } from "@/platform/log";
import { Refresher } from "@/platform/refresher";
import { createStore, type Readable } from "@/platform/store";
import { api } from "@/server/api";
import type { SyncReply } from "@/server/api/records";
import { type MessageCacheRecord, readMessages } from "@/server/cache";
import { forgetSharedReads, isRefusal } from "@/server/http";
import { noteServerTime } from "@/stores/outgoing";
import { conversationOf } from "../conversations";
import type { Conversation, Row } from "../types";
import { waits } from "../waits";
import { Behind } from "./behind";
import { noteReactions } from "./live-changes";
import { storeSoon } from "./storing";

const PAGE = 50;
const PAGE_AROUND = 60;

type Query = Parameters<typeof api.syncMessages>[1];

export interface LoadState {
  /** Whether the newest messages could be had at all. */
  first: "waiting" | "done" | "failed";
  loadingOlder: boolean;
  /** A jump is looking for its message, or the way back for the newest. */
  searching: boolean;
  /** Messages of others that came after a jump had led away from the newest. */
  behind: number;
}

/** Brings a chat's messages from the server and keeps them current. There is one for each chat. */
export class Loader {
  readonly #state = createStore<LoadState>({
    first: "waiting",
    loadingOlder: false,
    searching: false,
    behind: 0,
  });
  readonly state: Readable<LoadState> = this.#state;
  /** The server's time of the last news, handed back as it came. */
  #cursor: string | null = null;
  readonly #refresher = new Refresher(() => this.#sync());
  #isLoadingNewer = false;
  /** Rises when the list shows another part of the history: pages asked for before don't fit there. */
  #place = 0;
  /** Rises with each jump that is asked for: only the last one is carried out. */
  #wish = 0;
  #jumps = 0;
  readonly #behind = new Behind();
  /** Each says whether its window shows older messages that somebody is reading. */
  readonly #readers = new Set<() => boolean>();

  constructor(readonly conversation: Conversation) {}

  /** Asks for what is new. Resolves to whether a question put after this call has been answered. */
  syncNewMessages = this.#refresher.refresh;

  /** Joins the question under way, or puts a new one: for callers who don't know of anything new. */
  answer = this.#refresher.join;

  /** Asks before anybody has opened the chat. A failure isn't kept, or the window would begin with an error. */
  readAhead = async (): Promise<boolean> => {
    const isAnswered = await this.answer();
    if (!isAnswered && this.#readers.size === 0) this.#patch({ first: "waiting" });
    return isAnswered;
  };

  /** Until undone, the newest messages don't replace older ones that somebody is reading. */
  keepWhile = (isReading: () => boolean): (() => void) => {
    this.#readers.add(isReading);
    return () => void this.#readers.delete(isReading);
  };

  /** Resolves to whether messages came. */
  loadOlderMessages = async (): Promise<boolean> => {
    const oldest = this.#serverRows()[0];
    if (!this.conversation.list.get()?.hasOlder || !oldest || this.#state.get().loadingOlder) return false;
    this.#patch({ loadingOlder: true });
    const place = this.#place;
    const reply = await this.#page({ before: oldest.created_at, limit: PAGE });
    if (place === this.#place) this.#patch({ loadingOlder: false });
    if (!reply) return false;
    this.conversation.take({ from: "older", messages: reply.messages, hasMore: reply.has_more });
    this.#askSince(reply.now);
    this.#store(); // stored too: the next start may open the chat among them
    return reply.messages.length > 0;
  };

  /** The next newer page, after a jump into the history. */
  loadNewerMessages = async (): Promise<void> => {
    const newest = this.#serverRows().at(-1);
    if (!this.conversation.list.get()?.hasNewer || !newest || this.#isLoadingNewer) return;
    this.#isLoadingNewer = true;
    const reply = await this.#page({ after: newest.created_at, limit: PAGE });
    this.#isLoadingNewer = false;
    if (!reply) return;
    const hasMore = reply.has_newer === true;
    this.conversation.take({ from: "newer", messages: reply.messages, hasMore });
    if (hasMore) return this.#askSince(reply.now);
    // until now syncs left out what came after the jump's page was read
    this.#arriveAtNewest(reply.now);
    void this.syncNewMessages();
  };

  /**
   * Loads a message with what stands around it, unless it is held. Gives its key, null when there is none, and undefined
   * when the server can't be asked.
   */
  reach = async (messageId: string): Promise<string | null | undefined> => {
    const wish = this.#startSearch();
    const known = this.conversation.keyOf(messageId);
    const held = this.conversation.list.get();
    // a copy whose message arrived out of sight has a key, but no place in the list
    if (known && held?.order.includes(known)) {
      this.#endSearch(wish);
      return known;
    }
    this.#patch({ searching: true });
    // asked without waiting for the newest messages, which a jump right after the start doesn't need
    const reply = await this.#tryAsk({ around: messageId, limit: PAGE_AROUND });
    if (!this.#endSearch(wish)) return null;
    if (!reply) return reply;
    // a page without the message would take the reader away for nothing
    if (!reply.messages.some(({ id }) => id === messageId)) return null;
    const hasNewer = reply.has_newer === true;
    if (hasNewer) this.#behind.leave(held, reply.now);
    this.#jumps += 1;
    this.#place += 1;
    this.conversation.take({ from: "jump", messages: reply.messages, hasOlder: reply.has_more, hasNewer });
    this.#cursor ??= reply.now;
    if (hasNewer) this.#askSince(reply.now);
    else this.#arriveAtNewest(reply.now);
    this.#patch({ first: "done", loadingOlder: false });
    return this.conversation.keyOf(messageId);
  };

  /** Back from a jump; fails when the newest messages can't be had. */
  returnToLatest = async (): Promise<void> => {
    const wish = this.#startSearch();
    this.#patch({ searching: true });
    try {
      if (await this.#readNewest(() => wish === this.#wish)) void this.syncNewMessages();
    } finally {
      this.#endSearch(wish);
    }
  };

  #startSearch(): number {
    this.#wish += 1;
    return this.#wish;
  }

  /** False when another jump was asked for meanwhile. */
  #endSearch(wish: number): boolean {
    if (wish !== this.#wish) return false;
    this.#patch({ searching: false });
    return true;
  }

  #patch(fields: Partial<LoadState>): void {
    this.#state.set((state) => {
      const changes = (Object.keys(fields) as Array<keyof LoadState>).some(
        (name) => fields[name] !== state[name],
      );
      return changes ? { ...state, ...fields } : state;
    });
  }

  #serverRows(): Row[] {
    const list = this.conversation.list.get();
    return list
      ? list.order.flatMap((key) => list.byKey.get(key) ?? []).filter(({ delivery }) => !delivery)
      : [];
  }

  #ask = async (query: Query): Promise<SyncReply> => {
    const { chatId } = this.conversation;
    const { layOver, end } = noteReactions(chatId);
    const askedAt = Date.now();
    try {
      const reply = await api.syncMessages.with({ limitMs: waits.sync })(chatId, query);
      noteServerTime(reply.now, askedAt);
      return { ...reply, messages: reply.messages.map(layOver) };
    } finally {
      end();
    }
  };

  /** null when the server refuses the page, undefined when it didn't come: scrolling or pressing again asks anew. */
  #tryAsk = (query: Query): Promise<SyncReply | null | undefined> =>
    this.#ask(query).catch((error: unknown) => {
      appLog.warn(`Не удалось загрузить сообщения ${describeLogValue(error)}`);
      return isRefusal(error) ? null : undefined;
    });

  /**
   * A page that was long on its way may hold messages that have changed since. Syncs meanwhile left them out, since
   * they weren't held: asks again from the page's own time on.
   */
  #askSince(now: string): void {
    if (this.#cursor === null || now >= this.#cursor) return;
    this.#cursor = now;
    void this.syncNewMessages();
  }

  /** A page for the part of the history that is shown; null when it didn't come, or another part is shown by now. */
  async #page(query: Query): Promise<SyncReply | null | undefined> {
    const place = this.#place;
    const reply = await this.#tryAsk(query);
    return place === this.#place ? reply : null;
  }

  #sync(): Promise<boolean> {
    return this.#read().then(
      () => true,
      (error: unknown) => {
        forgetSharedReads(); // the next one would join a request that never ends
        const isFirst = this.#state.get().first !== "done";
        appLog.warn(
          `${isFirst ? "Не удалось загрузить сообщения" : "Не удалось синхронизировать сообщения"} ${describeLogValue(error)}`,
        );
        if (isFirst) this.#patch({ first: "failed" });
        return false;
      },
    );
  }

  async #read(): Promise<void> {
    // held messages are drawn first: beginning a request would delay them
    if (this.conversation.list.get()) await nextPaint();
    const jumps = this.#jumps;
    const isWanted = () => jumps === this.#jumps;
    const isRead = () => [...this.#readers].some((isReading) => isReading());
    // after a jump meanwhile the cursor is the jump's, and the sync below goes on from there
    if (this.#cursor === null && !(await this.#readNewest(isWanted, isRead)) && isWanted()) return;
    const since = this.#cursor;
    const reply = await this.#ask({ since: since ?? undefined });
    // a page that came meanwhile has set the cursor to its own, older time: the next sync must ask from there
    if (this.#cursor === since) this.#cursor = reply.now;
    if (this.conversation.list.get()?.hasNewer) this.#patch({ behind: this.#behind.count(reply) });
    this.conversation.take({ from: "sync", messages: reply.messages, deleted: reply.deleted });
    this.conversation.refreshAuthors(reply.authors);
    this.#patch({ first: "done" });
    this.#store();
  }

  /**
   * Asks the cache and the server together: the cached messages show at once, the server's are right. True when the
   * cached ones stay and a sync must bring what has come since.
   */
  async #readNewest(isWanted: () => boolean, isRead = () => false): Promise<boolean> {
    const asked = this.#ask({ limit: PAGE });
    asked.catch(() => {}); // awaited below: it may fail while the cache is still being read
    const cached = await this.#readCache();
    if (cached && isWanted()) {
      this.#takeNewest({ ...cached, hasOlder: cached.hasMore, now: cached.syncedAt });
    }
    const reply = await asked;
    // a jump meanwhile shows another part of the history, and the user wants to stay there
    if (!isWanted()) return false;
    const newestCached = cached?.messages.at(-1)?.created_at;
    const [oldest] = reply.messages;
    const hasGap = !newestCached || !oldest || oldest.created_at > newestCached;
    if (cached && (!hasGap || isRead())) {
      if (!hasGap) this.conversation.take({ from: "sync", messages: reply.messages, deleted: [] });
      this.#cursor = cached.syncedAt;
      return true;
    }
    this.#takeNewest({ ...reply, hasOlder: reply.has_more });
    this.conversation.refreshAuthors(reply.authors);
    this.#patch({ first: "done" });
    this.#store();
    return false;
  }

  async #readCache(): Promise<MessageCacheRecord | null> {
    const { chatId, kind } = this.conversation;
    const cached = kind.get() === "secret" ? null : await readMessages(chatId);
    return cached && cached.messages.length > 0 ? cached : null;
  }

  #takeNewest({
    messages,
    hasOlder,
    now,
  }: Pick<SyncReply, "messages" | "now"> & { hasOlder: boolean }): void {
    this.#place += 1;
    // with `asOf` messages stay that came while the answer was under way
    this.conversation.take({ from: "newest", messages, hasOlder, hasNewer: false, asOf: now });
    this.#arriveAtNewest(now);
  }

  /** The list holds everything up to this time again. */
  #arriveAtNewest(now: string): void {
    this.#cursor = now;
    this.#behind.arrive();
    this.#patch({ behind: 0, loadingOlder: false });
  }

  #store = (): void => {
    if (this.#cursor) storeSoon(this.conversation, this.#cursor);
  };
}

const loaders = new WeakMap<Conversation, Loader>();

export function loaderOf(chatId: string): Loader {
  const conversation = conversationOf(chatId);
  const loader = loaders.get(conversation) ?? new Loader(conversation);
  loaders.set(conversation, loader);
  return loader;
}
