import { appLog, describeLogValue } from "@/platform/log";
import { createStore, type Readable } from "@/platform/store";
import { api } from "@/server/api";
import type { SyncReply } from "@/server/api/records";
import { readMessages } from "@/server/cache";
import { forgetSharedReads } from "@/server/http";
import { conversationOf } from "../conversations";
import type { Conversation, Row } from "../types";
import { waits } from "../waits";
import { storeSoon } from "./storing";

const PAGE = 50;
const PAGE_AROUND = 60;

type Query = Parameters<typeof api.syncMessages>[1];

export interface LoadState {
  /** Whether the newest messages could be had at all. */
  first: "waiting" | "done" | "failed";
  isLoadingOlder: boolean;
  /** A jump is looking for its message. */
  isSearching: boolean;
}

/** Brings a chat's messages from the server and keeps them current. One a chat, whoever asks. */
export class Loader {
  readonly #state = createStore<LoadState>({ first: "waiting", isLoadingOlder: false, isSearching: false });
  readonly state: Readable<LoadState> = this.#state;
  /** The server's time of the last news, handed back as it came. */
  #cursor: string | null = null;
  #running: Promise<boolean> | null = null;
  #following: Promise<boolean> | null = null;
  #isLoadingNewer = false;
  /** How far the history reaches that was read from the disk. */
  #cached: { newestAt: string; syncedAt: string } | null = null;
  /** Rises with each jump: older answers belong to another place of the history. */
  #place = 0;

  constructor(private readonly conversation: Conversation) {}

  /**
   * Asks for what is new; whether a question that was put after this call has been answered. One at a time, and one
   * more for all who ask meanwhile: the running one may have missed their reason.
   */
  sync = (): Promise<boolean> => {
    if (!this.#running) return this.#start();
    this.#following ??= this.#running.then(() => {
      this.#following = null;
      return this.sync();
    });
    return this.#following;
  };

  loadOlder = async (): Promise<boolean> => {
    const list = this.conversation.list.get();
    const oldest = this.#serverRows()[0];
    if (!list?.hasOlder || !oldest || this.#state.get().isLoadingOlder) return false;
    this.#patch({ isLoadingOlder: true });
    const reply = await this.#page({ before: oldest.created_at, limit: PAGE });
    this.#patch({ isLoadingOlder: false });
    if (!reply) return false;
    this.conversation.take({ from: "older", messages: reply.messages, hasMore: reply.has_more });
    return reply.messages.length > 0;
  };

  /** The next page behind a jump's. */
  loadNewer = async (): Promise<void> => {
    const newest = this.#serverRows().at(-1);
    if (!this.conversation.list.get()?.hasNewer || !newest || this.#isLoadingNewer) return;
    this.#isLoadingNewer = true;
    const reply = await this.#page({ after: newest.created_at, limit: PAGE });
    this.#isLoadingNewer = false;
    if (!reply) return;
    const hasMore = reply.has_newer === true;
    this.conversation.take({ from: "newer", messages: reply.messages, hasMore });
    // what came while the end of the history was out of sight
    if (!hasMore) void this.sync();
  };

  /** Loads a message with what stands around it, unless it is held; null when there is none. */
  reach = async (messageId: string): Promise<string | null> => {
    const known = this.conversation.keyOf(messageId);
    if (known) return known;
    this.#place += 1;
    this.#patch({ isSearching: true });
    const reply = await this.#page({ around: messageId, limit: PAGE_AROUND });
    this.#patch({ isSearching: false });
    if (!reply?.messages.length) return null;
    const hasNewer = reply.has_newer === true;
    this.conversation.take({ from: "jump", messages: reply.messages, hasOlder: reply.has_more, hasNewer });
    return this.conversation.keyOf(messageId);
  };

  /** Back from a jump; fails when the newest messages can't be had. */
  returnToLatest = async (): Promise<void> => {
    this.#place += 1;
    this.#patch({ isSearching: true });
    try {
      this.#takeNewest(await this.#ask({ limit: PAGE }));
    } finally {
      this.#patch({ isSearching: false });
    }
  };

  #patch = (fields: Partial<LoadState>): void => this.#state.set((state) => ({ ...state, ...fields }));

  #serverRows(): Row[] {
    const list = this.conversation.list.get();
    return list ? list.order.flatMap((key) => list.byKey[key] ?? []).filter(({ delivery }) => !delivery) : [];
  }

  #ask = (query: Query): Promise<SyncReply> =>
    api.syncMessages.with({ limitMs: waits.sync })(this.conversation.chatId, query);

  /** A page for the place where one stands; null when it didn't come, or one has left that place. */
  async #page(query: Query): Promise<SyncReply | null> {
    const place = this.#place;
    try {
      const reply = await this.#ask(query);
      return place === this.#place ? reply : null;
    } catch {
      return null; // whoever wants it scrolls or presses again
    }
  }

  #start(): Promise<boolean> {
    const reading = this.#read().then(
      () => true,
      (error: unknown) => {
        forgetSharedReads(); // the next one would join a request that never ends
        // not shown
        appLog.warn(`Не удалось синхронизировать сообщения ${describeLogValue(error)}`);
        if (this.#state.get().first === "waiting") this.#patch({ first: "failed" });
        return false;
      },
    );
    this.#running = reading.finally(() => {
      this.#running = null;
    });
    return this.#running;
  }

  async #read(): Promise<void> {
    if (this.#cursor === null && !(await this.#readFirst())) return;
    const reply = await this.#ask({ since: this.#cursor ?? undefined });
    this.#cursor = reply.now;
    this.conversation.take({ from: "sync", messages: reply.messages, deleted: reply.deleted });
    this.conversation.refreshAuthors(reply.authors);
    this.#patch({ first: "done" });
    this.#store();
  }

  /**
   * The cache and the server are asked together: one is there at once, the other is right. True when the cached
   * messages stay: then it has to be asked what changed among them.
   */
  async #readFirst(): Promise<boolean> {
    const { chatId, kind } = this.conversation;
    const asked = this.#ask({ limit: PAGE });
    asked.catch(() => {}); // met below
    const cached = kind.get() === "secret" ? null : await readMessages(chatId);
    const newest = cached?.messages.at(-1);
    // a message that came before it has nothing of the history behind it
    if (cached && newest && this.#serverRows().length === 0) {
      const { messages, hasMore: hasOlder, syncedAt } = cached;
      this.conversation.take({ from: "newest", messages, hasOlder, hasNewer: false });
      this.#cached = { newestAt: newest.created_at, syncedAt };
    }
    const reply = await asked;
    const [oldest] = reply.messages;
    if (this.#cached && oldest && oldest.created_at <= this.#cached.newestAt) {
      this.conversation.take({ from: "sync", messages: reply.messages, deleted: [] });
      this.#cursor = this.#cached.syncedAt;
      return true;
    }
    if (this.conversation.list.get()?.hasNewer) {
      // somebody has jumped meanwhile, and wants to stay there
      this.conversation.take({ from: "sync", messages: reply.messages, deleted: [] });
      this.#cursor = reply.now;
    } else this.#takeNewest(reply);
    return false;
  }

  #takeNewest({ messages, has_more: hasOlder, now, authors }: SyncReply): void {
    this.#cursor = now;
    this.conversation.take({ from: "newest", messages, hasOlder, hasNewer: false, asOf: now });
    this.conversation.refreshAuthors(authors);
    this.#patch({ first: "done" });
    this.#store();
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
