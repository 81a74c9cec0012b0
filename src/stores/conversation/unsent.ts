import { readStoredJson, writeStored } from "@/platform/storage";
import { cachesFrozen } from "@/server/cache";
import type { Outgoing } from "./types";

/** One of the account's traces: the session cache removes it at a sign-out. */
const KEY = "velk:unsent";

/** A text that had no answer when its page went. */
export interface UnsentText {
  chatId: string;
  clientId: string;
  message: Outgoing;
}

const isUnsent = (value: unknown): value is UnsentText =>
  typeof value === "object" && value !== null && "clientId" in value && "message" in value;

function readUnsent(): UnsentText[] {
  const stored = readStoredJson(KEY);
  return Array.isArray(stored) ? stored.filter(isUnsent) : [];
}

const write = (texts: readonly UnsentText[]): void =>
  writeStored(KEY, texts.length > 0 ? JSON.stringify(texts) : null, "account");

export function keepUnsent(texts: readonly UnsentText[]): void {
  if (texts.length > 0 && !cachesFrozen()) write([...readUnsent(), ...texts]);
}

/** Takes out what was kept of a chat, or what the names say. */
export function takeUnsent(isMeant: (text: UnsentText) => boolean): UnsentText[] {
  const texts = readUnsent();
  const taken = texts.filter(isMeant);
  if (taken.length > 0) write(texts.filter((text) => !taken.includes(text)));
  return taken;
}
