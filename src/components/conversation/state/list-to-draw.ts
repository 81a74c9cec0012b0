import { inOwnTask } from "@/platform/own-task";
import { isRaining } from "@/platform/rain";
import type { Readable } from "@/platform/store";
import type { Conversation, RowList } from "@/stores/conversation";

/** Whether there is a new message at the end that wasn't sent from here. */
function isNews(before: RowList | null, { order, byKey }: RowList): boolean {
  const newest = order.at(-1);
  return before !== null && newest !== before.order.at(-1) && !byKey.get(newest ?? "")?.delivery;
}

function follow({ list }: Conversation): Readable<RowList | null> {
  const listeners = new Set<() => void>();
  let before: RowList | null = null;
  let stopHearing = () => {};
  let stopWaiting: (() => void) | null = null;
  const tell = () => {
    stopWaiting?.();
    stopWaiting = null;
    for (const listener of [...listeners]) listener();
  };
  const hear = () => {
    const [known, held] = [before, list.get()];
    before = held;
    if (isRaining() && held && isNews(known, held)) stopWaiting ??= inOwnTask(tell);
    else tell();
  };
  return {
    get: list.get,
    subscribe(listener) {
      if (listeners.size === 0) {
        before = list.get();
        stopHearing = list.subscribe(hear);
      }
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
        if (listeners.size > 0) return;
        stopHearing();
        stopWaiting?.();
        stopWaiting = null;
      };
    },
  };
}

const followed = new WeakMap<Conversation, Readable<RowList | null>>();

/**
 * A chat's messages for drawing. In a rain others' messages are drawn in a task of their own, if need be after the next
 * frame: together with receiving them or with a frame it would block the page for too long. What the user does shows at
 * once.
 */
export function listToDraw(conversation: Conversation): Readable<RowList | null> {
  let list = followed.get(conversation);
  if (!list) {
    list = follow(conversation);
    followed.set(conversation, list);
  }
  return list;
}
