import { useCallback } from "react";
import { after, every } from "@/platform/cleanup";
import { createStore, useStore } from "@/platform/store";
import { isUserBlocked } from "@/stores/blocked";
import { liveKind } from "@/stores/live";
import { pickActivityPhrase } from "./phrases";

export type ActivityKind = "typing" | "voice" | "video";

/** Somebody who types or records in a chat. */
export interface ActivityEntry {
  userId: string;
  username: string;
  kind: ActivityKind;
  /** A source text, translated where it is shown. */
  phrase: string;
  /** When it ends without another frame, ms since the epoch. */
  until: number;
  /** When the phrase changes, ms since the epoch. */
  swapAt: number;
}

const LIFE_MS = 7000;
const SWAP_AFTER_MS = 3500;
const SWAP_SPREAD_MS = 3000;
const SWEEP_MS = 1000;
/** Who stops typing has mostly just sent a message: that is drawn first, and the activity removed this much later. */
const STOPPED_AFTER_MS = 80;

const NOBODY: readonly ActivityEntry[] = [];

/** By chat, in the order in which people began. A chat's list is a new one only when something visible changed. */
export const activities = createStore<ReadonlyMap<string, readonly ActivityEntry[]>>(new Map());

const nextSwap = (): number => Date.now() + SWAP_AFTER_MS + Math.random() * SWAP_SPREAD_MS;

function replaceEntries(changes: ReadonlyMap<string, readonly ActivityEntry[]>): void {
  activities.set((current) => {
    const next = new Map(current);
    for (const [chatId, entries] of changes) {
      if (entries.length > 0) next.set(chatId, entries);
      else next.delete(chatId);
    }
    return next;
  });
  if (activities.get().size > 0) stopSweeping ??= every(SWEEP_MS, sweep);
  else {
    stopSweeping?.();
    stopSweeping = null;
  }
}

let stopSweeping: (() => void) | null = null;

/** Removes activities that weren't confirmed in time, and gives the others a new phrase now and then. */
function sweep(): void {
  const now = Date.now();
  const changes = new Map<string, readonly ActivityEntry[]>();
  for (const [chatId, entries] of activities.get()) {
    const next = entries
      .filter(({ until }) => until > now)
      .map((entry) =>
        entry.swapAt > now
          ? entry
          : { ...entry, phrase: pickActivityPhrase(entry.kind, entry.phrase), swapAt: nextSwap() },
      );
    if (next.length !== entries.length || next.some((entry, at) => entry !== entries[at])) {
      changes.set(chatId, next);
    }
  }
  if (changes.size > 0) replaceEntries(changes);
}

const isActivityKind = (kind: unknown): kind is ActivityKind =>
  kind === "typing" || kind === "voice" || kind === "video";

/** What somebody does in a chat; without a kind they have stopped. */
interface ActivityEvent extends Pick<ActivityEntry, "userId" | "username"> {
  chatId: string;
  kind: ActivityKind | null;
}

function readActivity(fields: Record<string, unknown>): ActivityEvent | null {
  const { chat_id: chatId, user_id: userId, username, kind } = fields;
  if (!chatId || !userId) return null;
  return {
    chatId: String(chatId),
    userId: String(userId),
    username: typeof username === "string" ? username : "",
    kind: isActivityKind(kind) ? kind : null,
  };
}

/** Shows what somebody else does. */
export function ingestActivity({ chatId, userId, username, kind }: ActivityEvent): void {
  const entries = activities.get().get(chatId) ?? NOBODY;
  const known = entries.find((entry) => entry.userId === userId);

  if (isUserBlocked(userId)) {
    if (known) replaceEntries(new Map([[chatId, entries.filter((entry) => entry !== known)]]));
    return;
  }
  if (!kind) {
    if (!known) return;
    known.until = Date.now() + STOPPED_AFTER_MS;
    after(STOPPED_AFTER_MS, sweep);
    return;
  }
  const until = Date.now() + LIFE_MS;
  if (known?.kind === kind) {
    // changed in place: a new list would draw the chat's screen anew for nothing
    Object.assign(known, { until, username });
    return;
  }
  const entry = { userId, username, kind, phrase: pickActivityPhrase(kind), until, swapAt: nextSwap() };
  const next = known ? entries.map((other) => (other === known ? entry : other)) : [...entries, entry];
  replaceEntries(new Map([[chatId, next]]));
}

liveKind("activity", readActivity).hear(ingestActivity);

/** Who types or records in the chat; its screen is drawn anew only when that changes. */
export const useChatActivity = (chatId: string): readonly ActivityEntry[] =>
  useStore(activities, (all) => all.get(chatId) ?? NOBODY);

/** For screens that look into many chats at once. */
export function useActivityLookup(): (chatId: string) => readonly ActivityEntry[] {
  const all = useStore(activities);
  return useCallback((chatId) => all.get(chatId) ?? NOBODY, [all]);
}
