import { after } from "@/platform/cleanup";
import { raise } from "@/platform/events";
import { isSameRecord, keepIdentity } from "@/platform/identity";
import { keepRecent } from "@/platform/recent";
import { createStore } from "@/platform/store";
import type { Chat, Message, MessageSender, ReadReceipt } from "@/server/api/records";
import { toTimestamp } from "@/stores/chats";
import { serverTime } from "@/stores/outgoing";
import { ownProfile } from "@/stores/profile";
import { followKind } from "./kinds";
import {
  changeRows,
  dropRows,
  EMPTY_LIST,
  keepNewest,
  keyOfId,
  mergeById,
  mergeMessages,
  settleCopy,
  unquote,
} from "./merging";
import { Receipts } from "./receipts";
import { type Begun, recogniseCopies, signOf } from "./recognising";
import { rowsIn } from "./rows-by-key";
import type { Conversation, Page, Row, RowList } from "./types";
import { waits } from "./waits";

const NONE: ReadonlySet<string> = new Set();
/** Conversations without a window that stay in memory: going back to one of them costs nothing. */
const MOST_KEPT = 40;
/** Answered messages that stay in memory: a reply that couldn't be sent comes back with its target. */
const MOST_REMEMBERED = 8;

class HeldConversation implements Conversation {
  readonly record = createStore<Chat | null>(null);
  readonly kind;
  readonly list = createStore<RowList | null>(null);
  readonly hidden = createStore(NONE);
  readonly leaving = createStore(NONE);
  holders = 0;
  /** Ids of deleted messages: an older answer, or a late frame, may still bring them. */
  readonly #gone = new Set<string>();
  readonly #receipts = new Receipts();
  readonly #awaited = new Map<string, Array<(id: string | null) => void>>();
  readonly #remembered = new Map<string, Row>();
  /** The newest record of each author: all their rows carry it. */
  readonly #authors = new Map<string, MessageSender>();
  /** Copies handed to the server, in the order in which they were sent. */
  #begun: readonly Begun[] = [];

  constructor(readonly chatId: string) {
    this.kind = followKind(chatId, this.record);
  }

  describe = (record: Chat): void => this.record.set((held) => keepIdentity(held, record));

  take = (received: Page): void => {
    // events of some servers name no chat: their messages are taken as this one's
    const belongsToChat = ({ chat }: Message) => chat == null || String(chat) === this.chatId;
    const messages = received.messages
      .filter((message) => message && belongsToChat(message))
      .map(this.#receipts.mark);
    const page = { ...received, messages };
    // rows from the disk may carry older names: forgotten, so that the next answer's authors are laid over all rows
    // again
    if (page.from === "newest") this.#authors.clear();
    const deleted = page.from === "sync" ? page.deleted.map(String) : [];
    for (const id of deleted) this.#gone.add(id);
    for (const [key, row] of this.#remembered) {
      if (this.#gone.has(row.id)) this.#remembered.delete(key);
      else this.#remembered.set(key, this.rowOf(key) ?? row);
    }
    const copies = recogniseCopies(this.list.get(), messages, this.#begun, ownProfile.get()?.id);
    this.list.set((list) => unquote(mergeMessages(list, page, this.#gone, copies), new Set(deleted)));
    for (const [id, key] of copies) this.#answer(key, id);
    const keys = deleted.flatMap((id) => this.keyOf(id) ?? []);
    // also what lies too far back to be in the list: the gallery and the player may hold it
    if (deleted.length > 0) this.#silence(deleted.map((id) => this.keyOf(id) ?? id));
    if (keys.length > 0) this.#dismiss(keys);
  };

  add = (copies: readonly Row[]): void => this.list.set((list) => mergeById(list, copies));

  begin = (key: string, { since = serverTime(), sign }: { since?: string; sign?: string } = {}): void => {
    const row = this.list.get()?.byKey.get(key);
    const begun = row && { key, sign: sign ?? signOf(row), since: toTimestamp(since) };
    const isKnown = this.#begun.some((copy) => copy.key === key && copy.sign === begun?.sign);
    if (begun && !isKnown) this.#begun = [...this.#begun, begun];
  };

  settle = (key: string, answer: Message): void => {
    if (this.#gone.has(answer.id)) this.remove([key]);
    else this.list.set((list) => settleCopy(list ?? EMPTY_LIST, key, this.#receipts.mark(answer)));
    this.#answer(key, answer.id);
  };

  read = (receipt: ReadReceipt): void => {
    if (!this.#receipts.note(receipt)) return;
    this.list.set((list) => list && changeRows(list, list.byKey.keys(), this.#receipts.mark));
  };

  change = (keys: string | readonly string[], change: (row: Row) => Row): void => {
    const meant = typeof keys === "string" ? [keys] : keys;
    this.list.set((list) => list && changeRows(list, meant, change));
    const byKey = this.list.get()?.byKey;
    for (const key of meant) if (byKey?.get(key)?.delivery?.state === "failed") this.#answer(key, null);
  };

  refreshAuthors = (authors: readonly MessageSender[]): void => {
    // each answer names all authors, and most haven't changed
    const changed = authors.filter((author) => !isSameRecord(this.#authors.get(author.id), author));
    if (changed.length === 0) return;
    const byId = new Map(changed.map((author) => [author.id, author]));
    for (const [id, author] of byId) this.#authors.set(id, author);
    const renew = (row: Row): Row => {
      const author = row.sender && byId.get(row.sender.id);
      if (!author) return row;
      // most rows have this very author already: comparing whole rows would take long in a long history
      const sender = keepIdentity(row.sender, { ...row.sender, ...author });
      return sender === row.sender ? row : { ...row, sender };
    };
    this.list.set((list) => list && changeRows(list, list.order, renew));
  };

  letGo = (): void => this.list.set((list) => list && keepNewest(list));

  hide = (keys: readonly string[], isHidden = true): void => {
    if (isHidden) this.#silence(keys);
    this.hidden.set((hidden) => {
      const next = new Set(hidden);
      for (const key of keys) {
        if (isHidden) next.add(key);
        else next.delete(key);
      }
      return next.size === hidden.size ? hidden : next;
    });
  };

  remove = (keys: readonly string[]): void => {
    for (const key of keys) this.#remembered.delete(key);
    this.list.set((list) => list && dropRows(list, keys));
    this.hide(keys, false);
    this.#begun = this.#begun.filter(({ key }) => !keys.includes(key));
    for (const key of keys) this.#answer(key, null);
  };

  keyOf = (messageId: string): string | null => {
    const list = this.list.get();
    return (list && keyOfId(list, messageId)) ?? null;
  };

  remember = (key: string, standIn?: Row): void => {
    const row = this.rowOf(key) ?? standIn;
    if (row && !this.#gone.has(row.id)) keepRecent(this.#remembered, key, row, MOST_REMEMBERED);
  };

  rowOf = (key: string): Row | undefined => this.list.get()?.byKey.get(key) ?? this.#remembered.get(key);

  serverId = (key: string): Promise<string | null> => {
    const row = this.rowOf(key);
    if (!row || row.delivery?.state === "failed") return Promise.resolve(null);
    if (!row.delivery) return Promise.resolve(row.id);
    return new Promise((resolve) => {
      this.#awaited.set(key, [...(this.#awaited.get(key) ?? []), resolve]);
    });
  };

  hold = (): (() => void) => {
    // moved to the end of the map, since `conversationOf` drops the first ones
    conversations.delete(this.chatId);
    conversations.set(this.chatId, this);
    this.holders += 1;
    let isHeld = true;
    return () => {
      if (isHeld) this.holders -= 1;
      isHeld = false;
    };
  };

  #answer(key: string, id: string | null): void {
    const waiting = this.#awaited.get(key) ?? [];
    this.#awaited.delete(key);
    for (const tell of waiting) tell(id);
    if (id === null) return;
    if (this.#begun.length > 0) this.#begun = this.#begun.filter((copy) => copy.key !== key);
    for (const tell of arrivals) tell(key, id);
  }

  #silence(keys: readonly string[]): void {
    raise("velk:gone", { ids: keys.flatMap((key) => [key, this.rowOf(key)?.id ?? key]) });
  }

  /** Messages deleted by others leave with an effect; those that the user had hidden are just removed. */
  #dismiss(keys: readonly string[]): void {
    const hidden = this.hidden.get();
    this.remove(keys.filter((key) => hidden.has(key)));
    const seen = keys.filter((key) => !hidden.has(key));
    if (seen.length === 0) return;
    this.leaving.set((leaving) => new Set([...leaving, ...seen]));
    after(waits.leaving, () => {
      this.remove(seen);
      this.leaving.set((leaving) => new Set([...leaving].filter((key) => !seen.includes(key))));
    });
  }
}

const arrivals = new Set<(key: string, id: string) => void>();

/** Tells of each message that gets its server id, with the key of its row, until undone. */
export function watchArrivedRows(tell: (key: string, id: string) => void): () => void {
  arrivals.add(tell);
  return () => void arrivals.delete(tell);
}

const conversations = new Map<string, HeldConversation>();

/** All rows that are in memory, of every chat. */
export const allHeldRows = (): Row[] => [...conversations.values()].flatMap(({ list }) => rowsIn(list.get()));

/** The chat's messages as this page knows them, whoever shows them. */
export function conversationOf(chatId: string): Conversation {
  const known = conversations.get(chatId);
  if (known) return known;
  const conversation = new HeldConversation(chatId);
  const unused = [...conversations.values()].filter(({ holders }) => holders === 0);
  for (const { chatId: id } of unused.slice(0, Math.max(0, unused.length - MOST_KEPT)))
    conversations.delete(id);
  conversations.set(chatId, conversation);
  return conversation;
}
