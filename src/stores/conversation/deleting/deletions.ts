import { after, Cleanup, listen } from "@/platform/cleanup";
import { createStore, type Readable } from "@/platform/store";
import { beforeSessionEnds } from "@/server/session";
import { conversationOf } from "../conversations";
import { outbox } from "../outbox";
import { waits } from "../waits";
import { type Doomed, removeMessagesInParallel } from "./removing";

/** For the user alone, or for everybody in the chat. */
export type DeleteScope = "me" | "all";

/** Messages that go unless the user changes their mind. */
export interface PendingDelete {
  chatId: string;
  keys: readonly string[];
  scope: DeleteScope;
}

interface Waiting extends PendingDelete {
  doomed: readonly Doomed[];
  /** Lets messages go out again that were on their way when they were deleted. */
  resume: () => void;
  /** Timers, and what keeps the conversation in memory. */
  cleanup: Cleanup;
}

const waiting = createStore<Waiting | null>(null);
/** One at a time: a new deletion carries out the one before. It outlives the window that asked for it. */
export const pendingDelete: Readable<PendingDelete | null> = waiting;

let isWatching = false;

function watchClosing(): void {
  if (isWatching || typeof window === "undefined") return;
  isWatching = true;
  listen(window, "pagehide", () => void finishDelete({ keepalive: true }));
  beforeSessionEnds(finishDelete);
}

/** Takes messages out of the chat, and off the server once they can't be brought back any more. */
export function deleteWithUndo(chatId: string, keys: readonly string[], scope: DeleteScope): void {
  void finishDelete();
  const conversation = conversationOf(chatId);
  const rows = keys.flatMap((key) => conversation.list.get()?.byKey.get(key) ?? []);
  if (rows.length === 0) return;
  // kept now: before the five seconds are over a jump may have put other rows into the list
  const doomed = rows.map(({ _key: key, id, delivery }) => ({ key, id: delivery ? null : id }));
  const cleanup = new Cleanup();
  // a message still on its way must not reach others before it is deleted
  const resume = outbox.pause(
    chatId,
    rows.map(({ _key }) => _key),
  );
  cleanup.add(conversation.hold());
  cleanup.add(after(waits.leaving, () => conversation.hide(rows.map(({ _key }) => _key))));
  cleanup.add(after(waits.undo, () => void finishDelete()));
  watchClosing();
  waiting.set({ chatId, keys: rows.map(({ _key }) => _key), scope, doomed, resume, cleanup });
}

/** Brings the messages back: nothing has been asked of the server yet. */
export function undoDelete(): void {
  const held = waiting.get();
  if (!held) return;
  waiting.set(null);
  conversationOf(held.chatId).hide(held.keys, false);
  held.resume();
  held.cleanup.run();
}

/** Deletes at once, without waiting for the undo's time: the chat or the page is closing. */
export async function finishDelete({ keepalive = false } = {}): Promise<void> {
  const held = waiting.get();
  if (!held) return;
  conversationOf(held.chatId).hide(held.keys);
  waiting.set(null);
  await removeMessagesInParallel(held, { keepalive }).finally(() => held.cleanup.run());
}
