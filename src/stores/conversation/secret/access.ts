import { Cleanup } from "@/platform/cleanup";
import { createStore, type Readable } from "@/platform/store";
import type { SecretSession } from "@/server/api/records";
import { type ChatKey, loadSecretChats } from "@/server/secret";
import { onAppFocusChange } from "@/server/socket";
import { chatList, findChat } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { conversationOf } from "../conversations";

/** How far a secret chat is, and what this device can do in it. */
export interface SecretAccess {
  session: SecretSession;
  /** null: nothing can be read or written here. `emoji` are its fingerprint as two people compare it. */
  key: (ChatKey & { emoji: string }) | null;
  /** This device holds its own half of the key that the two agree upon. */
  localHalf: boolean;
}

/** The session by the chat's record or the list: whichever still says "pending" may be out of date. */
function sessionOf(chatId: string): SecretSession | null {
  const said = [conversationOf(chatId).record.get()?.secret, findChat(chatId)?.secret];
  return said.find((session) => session && session.state !== "pending") ?? said.find(Boolean) ?? null;
}

class AccessWatch {
  readonly #state = createStore<SecretAccess | null>(null);
  /** null until it is known. */
  readonly state: Readable<SecretAccess | null> = this.#state;
  /** Session and user of the last look: the same ones needn't be looked at again. */
  #seen = "";

  constructor(private readonly chatId: string) {}

  /** Looks again whenever the chat changes, until undone. */
  follow = (): (() => void) => {
    const cleanup = new Cleanup();
    for (const store of [conversationOf(this.chatId).record, chatList, ownProfile]) {
      cleanup.add(store.subscribe(() => void this.#look()));
    }
    const lookForKey = () => {
      if (!this.#state.get()?.key) this.#seen = "";
      void this.#look();
    };
    // the key may have come from another device since the last look, also by way of another tab
    cleanup.add(onAppFocusChange(lookForKey));
    lookForKey();
    return () => cleanup.run();
  };

  /** Looks again after this device has made its half of the key, which no record tells. */
  lookAgain = (): Promise<void> => {
    this.#seen = "";
    return this.#look();
  };

  #look = async (): Promise<void> => {
    const session = sessionOf(this.chatId);
    const userId = ownProfile.get()?.id;
    if (!session || !userId) return;
    const seen = [session.state, session.responder_pub, userId].join();
    if (seen === this.#seen) return;
    this.#seen = seen;
    try {
      const secrets = await loadSecretChats();
      const [key, localHalf] = await Promise.all([
        secrets.chatKey(this.chatId, session, userId).catch(() => null),
        secrets.hasLocalHalf(this.chatId, session, userId),
      ]);
      if (seen !== this.#seen) return;
      this.#state.set({
        session,
        key: key && { ...key, emoji: secrets.fingerprintEmoji(key.fp) },
        localHalf,
      });
    } catch {
      this.#seen = ""; // the code of the keys didn't load: the next change asks again
    }
  };
}

const watches = new Map<string, AccessWatch>();

export function secretAccessOf(chatId: string): AccessWatch {
  const watch = watches.get(chatId) ?? new AccessWatch(chatId);
  watches.set(chatId, watch);
  return watch;
}

/** The chat's key; fails where this device has none. */
export async function requireKey(chatId: string): Promise<CryptoKey> {
  const watch = secretAccessOf(chatId);
  if (!watch.state.get()?.key) await watch.lookAgain();
  const held = watch.state.get()?.key;
  if (!held) throw new Error("Нет ключа");
  return held.key;
}
