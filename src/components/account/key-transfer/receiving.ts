import { after, Cleanup } from "@/platform/cleanup";
import { publicWebBase } from "@/platform/host";
import { api } from "@/server/api";
import { ApiError, isRefusal } from "@/server/http";
import type { KeyPair, SecretChats } from "@/server/secret";

const FIRST_LOOK_MS = 2000;
const LOOK_AGAIN_MS = 3000;

/** A device's wait for the keys. Its private half lives as long as the page. */
export interface Waiting {
  id: string;
  /** What is typed on the other device. */
  code: string;
  /** What both screens must show: made of the own key, since the server's word would prove nothing. */
  digits: string;
  /** What the picture says. */
  link: string;
  /** Milliseconds since the epoch. */
  endsAt: number;
  own: KeyPair;
}

const transferLink = (id: string, pub: string): string =>
  `${publicWebBase()}/kt/${id}#${encodeURIComponent(pub)}`;

export async function beginWaiting(secret: SecretChats): Promise<Waiting> {
  const own = await secret.transferKeyPair();
  const { id, code, expires_at } = await api.createKeyTransfer(own.pub);
  if (!id || !code || !expires_at) throw new ApiError("Не удалось открыть сеанс");
  const endsAt = Date.parse(expires_at);
  return {
    id,
    code,
    digits: await secret.transferCode(own.pub),
    link: transferLink(id, own.pub),
    // an end in the past means that this device's clock is fast: then only the server can say when it is over
    endsAt: endsAt > Date.now() ? endsAt : Number.POSITIVE_INFINITY,
    own,
  };
}

export interface Outcome {
  /** How many chats can be read here now. */
  onKeys: (count: number) => void;
  onTimeOver: () => void;
  onFailure: (error: unknown) => void;
}

/** Looks for the keys until they are there, the time is over, or undone; one look at a time. */
export function awaitKeys(secret: SecretChats, waiting: Waiting, outcome: Outcome): () => void {
  const { id, own, endsAt } = waiting;
  const next = new Cleanup();
  let isWanted = true;
  const lookIn = (ms: number) => next.add(after(ms, () => void look()));
  const look = async () => {
    next.run();
    if (Date.now() >= endsAt) return outcome.onTimeOver();
    try {
      const { ready, blob, old_pub, pub } = await api.pollKeyTransfer(id).catch((error) => {
        if (isRefusal(error)) throw error;
        // no network, perhaps since the screen went dark: the keys may still come
        return { ready: false, blob: "", old_pub: "", pub: "" };
      });
      if (!isWanted) return;
      if (!ready || !blob || !old_pub) return lookIn(LOOK_AGAIN_MS);
      if (pub && pub !== own.pub) throw new ApiError("Ключ сеанса не совпадает — перенос отменён");
      const count = await secret.importChatKeys(await secret.openKeys(id, own.priv, old_pub, blob));
      if (isWanted) outcome.onKeys(count);
    } catch (error) {
      if (isWanted) outcome.onFailure(error);
    }
  };
  lookIn(FIRST_LOOK_MS);
  return () => {
    isWanted = false;
    next.run();
  };
}
