import type { Message } from "@/server/api/records";
import { toTimestamp } from "@/stores/chats";
import { keyOfId } from "./merging";
import { authorOf } from "./previews";
import type { RowList } from "./types";

/** A copy that was handed to the server: its message may come back with the answer, an event or a sync. */
export interface Begun {
  key: string;
  /** What it says, in the words of `signOf`. */
  sign: string;
  /** When it was handed over, by the server's clock: older messages can't be this one. */
  since: number;
}

/** What a message says, from fields that the copy has as well: equal texts mean the same message. */
export function signOf(message: Message): string {
  const { cipher, content, sticker, action, geo_lat, geo_lng, file_name } = message;
  if (cipher) return cipher;
  const { voice_duration: voice, video_duration: video } = message;
  const place = geo_lat != null && geo_lng != null ? [geo_lat.toFixed(4), geo_lng.toFixed(4)].join() : null;
  const seconds = [voice, video].map((length) => (length == null ? null : Math.round(length)));
  // an action's sentence is put together by the server: only its id or name is known here
  const words = action ? (action.id ?? action.name) : content?.trim() || null;
  return JSON.stringify([words, sticker?.id ?? null, place, file_name ?? null, ...seconds]);
}

/**
 * Finds the rows of own messages that aren't held yet, by message id. Where the server doesn't return `client_id`, a
 * message belongs to the first copy that says the same.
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
    // a message of somebody else could name an own copy's `client_id`, and would take its place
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
