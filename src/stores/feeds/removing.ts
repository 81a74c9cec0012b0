import { after, Cleanup, listen } from "@/platform/cleanup";
import { translate } from "@/platform/i18n";
import { createStore, type Readable } from "@/platform/store";
import { toast } from "@/platform/toast";
import { ApiError, api } from "@/server/api";
import type { Feed } from "./types";

const UNDO_MS = 5000;

/** A post, with its whole album, that goes unless its remover changes their mind. */
export interface WaitingRemoval {
  feed: Feed;
  keys: readonly string[];
  /** People have commented on it. */
  hasComments: boolean;
}

const waiting = createStore<WaitingRemoval | null>(null);
/** At most one: another one ends it. */
export const waitingRemoval: Readable<WaitingRemoval | null> = waiting;

/** What counts down for the waiting one. */
const cleanup = new Cleanup();

export function removeWithUndo(feed: Feed, keys: readonly string[]): void {
  finishRemoval();
  const byKey = feed.posts.list.get()?.byKey;
  const hasComments = keys.some(
    (key) => ((byKey?.[key] as { comments_count?: number })?.comments_count ?? 0) > 0,
  );
  feed.posts.hide(keys);
  waiting.set({ feed, keys, hasComments });
  cleanup.add(after(UNDO_MS, finishRemoval));
  // a closing page sends it as its last word
  cleanup.add(listen(window, "pagehide", () => finishRemoval({ keepalive: true })));
}

export function undoRemoval(): void {
  const held = waiting.get();
  cleanup.run();
  waiting.set(null);
  held?.feed.posts.hide(held.keys, false);
}

/** Doesn't wait any longer: the feed or the page goes. */
export function finishRemoval({ keepalive = false } = {}): void {
  const held = waiting.get();
  cleanup.run();
  waiting.set(null);
  if (held) void remove(held, keepalive);
}

/** Of an album that couldn't go whole, what is left comes back. */
async function remove({ feed: { posts }, keys }: WaitingRemoval, keepalive: boolean): Promise<void> {
  const removals = keys.map(async (key) => {
    const id = posts.list.get()?.byKey[key]?.id;
    if (!id) return true;
    try {
      await api.removeMessage.with({ keepalive })(id, "all");
    } catch (error) {
      if (!(error instanceof ApiError && error.status === 404)) {
        posts.hide([key], false);
        return false;
      }
    }
    // as the server's news, so that no older answer brings it back
    posts.take({ from: "sync", messages: [], deleted: [id] });
    return true;
  });
  const isDone = (await Promise.all(removals)).every(Boolean);
  if (!isDone) toast.error(translate("Не удалось удалить пост"));
}
