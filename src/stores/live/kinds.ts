import { appLog } from "@/platform/log";
import { type SocketMessage, subscribeSocket } from "@/server/socket";
import { ownProfile } from "@/stores/profile";

export type Fields = Record<string, unknown>;

export const isFields = (value: unknown): value is Fields =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** Acts on what an event says; `ownId` is the user's, empty before it is known. */
type Listener<Told> = (told: Told, ownId: string) => void;

/** One kind of event that the server tells over the socket. */
export interface LiveKind<Told> {
  /** Hears of every whole event of this kind until undone. */
  hear(listener: Listener<Told>): () => void;
}

interface Entry {
  read: (fields: Fields, frame: SocketMessage) => unknown;
  listeners: Set<Listener<never>>;
}

/** The one table of all kinds, by the server's names. */
const kinds = new Map<string, Entry>();

/**
 * Puts a kind into the table. `read` gives what an event says, or null when something is missing that nobody can do
 * without: then the event is dropped. A feature brings readers for the kinds that only it knows.
 */
export function liveKind<Told>(
  name: string,
  read: (fields: Fields, frame: SocketMessage) => Told | null,
): LiveKind<Told> {
  const listeners: Entry["listeners"] = kinds.get(name)?.listeners ?? new Set();
  kinds.set(name, { read, listeners });
  return {
    hear(listener) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}

/** A frame's name and fields. Call signals are named outside their data, which another client wrote. */
function openFrame(frame: SocketMessage): { name: string; fields: Fields } {
  const data = isFields(frame.data) ? frame.data : null;
  if (frame.type === "call_signal") return { name: String(frame.signal_type), fields: data ?? {} };
  if (data && typeof data.type === "string" && kinds.has(data.type)) return { name: data.type, fields: data };
  return { name: String(frame.type), fields: data ?? frame };
}

subscribeSocket((frame) => {
  const { name, fields } = openFrame(frame);
  const kind = kinds.get(name);
  if (!kind || kind.listeners.size === 0) return;
  const told = kind.read(fields, frame);
  if (told === null) appLog.warn(`live: a damaged "${name}"`);
  else for (const hear of [...kind.listeners]) hear(told as never, ownProfile.get()?.id ?? "");
});
