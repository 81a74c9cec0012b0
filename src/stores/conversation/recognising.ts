import type { Message } from "@/server/api/records";
import { toTimestamp } from "@/stores/chats";
import { keyOfId } from "./merging";
import { authorOf } from "./previews";
import type { RowList } from "./types";

/** A copy whose message was handed to the server, and may come back from there by any way. */
export interface Begun {
  key: string;
  /** What it says, in the words of `signOf`. */
  sign: string;
  /** The server's time: older messages are others. */
  since: number;
}

/** What a message says, as far as the copy knew it before the server did. */
export function signOf(message: Message): string {
  const { cipher, content, sticker, action, geo_lat, geo_lng, file_name } = message;
  if (cipher) return cipher;
  const { voice_duration: voice, video_duration: video } = message;
  const place = geo_lat != null && geo_lng != null ? [geo_lat.toFixed(4), geo_lng.toFixed(4)].join() : null;
  const seconds = [voice, video].map((length) => (length == null ? null : Math.round(length)));
  // the server puts an action's sentence together by itself
  const words = action ? (action.id ?? action.name) : content?.trim() || null;
  return JSON.stringify([words, sticker?.id ?? null, place, file_name ?? null, ...seconds]);
}

/**
 * Which rows the records of own messages belong to, by the ids of the messages that aren't held yet. A server that
 * doesn't know `client_id` is understood by what the messages say: each stands for one copy, in their order.
 */
export function recogniseCopies(
  list: RowList | null,
  messages: readonly Message[],
  begun: readonly Begun[],
  ownId: string | undefined,
): ReadonlyMap<string, string> {
  const keys = new Map<string, string>();
  const taken = new Set<string>();
  const isFree = (key: string) => {
    const row = list?.byKey.get(key);
    return !taken.has(key) && (!row || row.delivery !== undefined);
  };
  for (const message of messages) {
    if (list && keyOfId(list, message.id) !== undefined) continue;
    // a stranger's record may name whatever it likes
    if (ownId && authorOf(message) !== ownId) continue;
    const findCopy = () => {
      const sign = signOf(message);
      const sentAt = toTimestamp(message.created_at);
      return begun.find((copy) => copy.sign === sign && copy.since <= sentAt && isFree(copy.key))?.key;
    };
    const key = message.client_id ?? findCopy();
    if (!key || !isFree(key)) continue;
    keys.set(message.id, key);
    taken.add(key);
  }
  return keys;
}
