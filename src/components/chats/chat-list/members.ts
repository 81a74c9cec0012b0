import { after } from "@/platform/cleanup";
import { appLog, describeLogValue } from "@/platform/log";
import { readStoredJson, writeStored } from "@/platform/storage";
import { createStore } from "@/platform/store";
import { firstApi as api } from "@/server/api";
import type { Chat, ChatParticipant } from "@/server/api/records";
import { cachesFrozen } from "@/server/cache";

/** One of the account's traces: the session cache removes it at a sign-out. */
const STORAGE_KEY = "chat_participants_cache";
/** A busy list changes every second; the names in it hardly ever. */
const STORE_AFTER_MS = 3000;

type Members = readonly ChatParticipant[];
type MembersByChat = ReadonlyMap<string, Members>;

const NOBODY: Members = [];
const NO_CHATS: ReadonlySet<string> = new Set();

function readStoredMembers(): MembersByChat {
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

/** Who is in which chat. Most chats' records say it; for the others the server is asked, one chat at a time. */
export function createMembers() {
  /** The members loaded or stored, and the chats whose first answer is still awaited. */
  const known = createStore({ byChat: new Map() as MembersByChat, loading: NO_CHATS });
  /** The chat's record when its members were asked for: if that has changed, they are asked for again. */
  const asked = new Map<string, Chat>();
  let wanted: readonly Chat[] | null = null;
  let isRunning = false;
  let stopStoring = () => {};

  const of = (chat: Chat): Members => chat.participants ?? known.get().byChat.get(chat.id) ?? NOBODY;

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

  const store = (chats: readonly Chat[]) => {
    // other chats' members are part of their records, in the cache too
    const asked = chats.filter(({ participants }) => !participants);
    if (asked.length === 0 || cachesFrozen()) return;
    const stored = readStoredMembers();
    const changed = asked.filter((chat) => !looksSame(stored.get(chat.id), of(chat)));
    if (changed.length === 0) return;
    const next = new Map([...stored, ...changed.map((chat) => [chat.id, of(chat)] as const)]);
    writeStored(STORAGE_KEY, JSON.stringify(Object.fromEntries(next)), "account");
  };

  const pass = async (chats: readonly Chat[]) => {
    const toAsk = chats.filter((chat) => !chat.participants && asked.get(chat.id) !== chat);
    if (toAsk.length === 0) return;
    // read only when needed: most accounts never are, and parsing a thousand chats takes a while
    const held = new Map([...readStoredMembers(), ...known.get().byChat]);
    known.set({ byChat: held, loading: new Set(chats.flatMap(({ id }) => (held.has(id) ? [] : id))) });
    const found = new Map(held);
    for (const chat of toAsk) found.set(chat.id, await ask(chat));
    known.set({ byChat: found, loading: NO_CHATS });
  };

  return {
    known,
    of,
    /** Brings the knowledge up to date with a new list. */
    async learn(chats: readonly Chat[]): Promise<void> {
      wanted = chats;
      if (isRunning) return;
      isRunning = true;
      while (wanted) {
        const next: readonly Chat[] = wanted;
        wanted = null;
        await pass(next);
        stopStoring();
        stopStoring = after(STORE_AFTER_MS, () => store(next));
      }
      isRunning = false;
    },
  };
}
