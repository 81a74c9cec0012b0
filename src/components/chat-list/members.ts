import { api } from "@/lib/api";
import type { Chat, ChatParticipant } from "@/lib/api/records";
import { cachesFrozen } from "@/lib/cache";
import { after } from "@/lib/cleanup";
import { appLog, describeLogValue } from "@/lib/log";
import { readStoredJson, writeStored } from "@/lib/storage";
import { createStore } from "@/lib/store";

/** One of the account's traces: the session cache removes it at a sign-out. */
const STORAGE_KEY = "chat_participants_cache";
/** A busy list changes every second; the names in it hardly ever. */
const STORE_AFTER_MS = 1000;

type Members = readonly ChatParticipant[];

const NOBODY: Members = [];

function readStoredMembers(): Map<string, Members> {
  const stored = readStoredJson(STORAGE_KEY);
  if (typeof stored !== "object" || stored === null) return new Map();
  return new Map(
    Object.entries(stored).filter((entry): entry is [string, Members] => Array.isArray(entry[1])),
  );
}

/** Whether the stored names and pictures would be the same; who is online right now isn't worth a write. */
const looksSame = (a: Members | undefined, b: Members): boolean =>
  a === b ||
  (a?.length === b.length &&
    a.every(({ id, username, avatar_url }, at) => {
      const other = b[at]!;
      return id === other.id && username === other.username && avatar_url === other.avatar_url;
    }));

interface Knowledge {
  byChat: ReadonlyMap<string, Members>;
  /** Chats about which the first answer is still awaited. */
  loading: ReadonlySet<string>;
}

const NONE: ReadonlySet<string> = new Set();

/** Who is in which chat. Most chats say it themselves; the others are asked about one at a time. */
export function createMembers() {
  const known = createStore<Knowledge>({ byChat: readStoredMembers(), loading: NONE });
  /** The record as it was when its members were asked for: a changed chat may have others. */
  const asked = new Map<string, Chat>();
  let wanted: readonly Chat[] | null = null;
  let isRunning = false;
  let stopStoring = () => {};

  const ask = async (chat: Chat): Promise<Members> => {
    try {
      const reply: unknown = await api.getChatParticipants(chat.id);
      asked.set(chat.id, chat);
      return Array.isArray(reply) ? reply : NOBODY;
    } catch (error) {
      appLog.warn(`participants of ${chat.id}: ${describeLogValue(error)}`);
      return known.get().byChat.get(chat.id) ?? NOBODY;
    }
  };

  const storeSoon = () => {
    stopStoring();
    stopStoring = after(STORE_AFTER_MS, () => {
      if (!cachesFrozen()) writeStored(STORAGE_KEY, JSON.stringify(Object.fromEntries(known.get().byChat)));
    });
  };

  const pass = async (chats: readonly Chat[]) => {
    const held = known.get().byChat;
    const toAsk = chats.filter((chat) => !chat.participants && asked.get(chat.id) !== chat);
    const found = new Map<string, Members>();
    if (toAsk.length > 0) {
      const unknown = chats.flatMap(({ id }) => (held.has(id) ? [] : id));
      known.set({ byChat: held, loading: new Set(unknown) });
      for (const chat of toAsk) found.set(chat.id, await ask(chat));
    }
    for (const { id, participants } of chats) {
      if (participants && !looksSame(held.get(id), participants)) found.set(id, participants);
    }
    if (found.size === 0 && toAsk.length === 0) return;
    known.set({ byChat: new Map([...held, ...found]), loading: NONE });
    storeSoon();
  };

  return {
    known,
    of: (chat: Chat): Members => chat.participants ?? known.get().byChat.get(chat.id) ?? NOBODY,
    /** Brings the knowledge up to date with a new list. */
    async learn(chats: readonly Chat[]): Promise<void> {
      wanted = chats;
      if (isRunning) return;
      isRunning = true;
      while (wanted) {
        const next: readonly Chat[] = wanted;
        wanted = null;
        await pass(next);
      }
      isRunning = false;
    },
  };
}
