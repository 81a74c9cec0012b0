/*
 * Puts the newest message of a chat that is still on its way out into the shared
 * `waitingMessages`, one entry a chat. After `waits.listed` has passed, it is worked out anew with
 * each change of the rows or of the hidden keys.
 */
import { after, Cleanup } from "@/platform/cleanup";
import { keepIdentity } from "@/platform/identity";
import { waitingMessages } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { summaryOf } from "./previews";
import type { Conversation } from "./types";
import { waits } from "./waits";

function noteNewest({ chatId, list, hidden }: Conversation): void {
  const held = list.get();
  const key = held?.order.findLast((each) => {
    const { delivery } = held.byKey.get(each)!;
    return delivery && delivery.state !== "failed" && !hidden.get().has(each);
  });
  const newest = held && key && summaryOf(held.byKey.get(key)!, ownProfile.get()?.id ?? "");
  waitingMessages.set((held) => {
    const before = held.get(chatId);
    const now = newest ? keepIdentity(before, newest) : undefined;
    // With nothing waiting before or now both are undefined, and the same map goes back instead of
    // a copy.
    if (now === before) return held;
    const others = [...held].filter(([id]) => id !== chatId);
    return new Map(now ? [...others, [chatId, now]] : others);
  });
}

/** Lets the chat list know of a message that doesn't go out at once, until undone. */
export function tellWaiting(conversation: Conversation): () => void {
  const cleanup = new Cleanup();
  const note = () => noteNewest(conversation);
  cleanup.add(
    after(waits.listed, () => {
      // Runs once more at the undoing: a message that has gone out by then leaves the map.
      cleanup.add(note);
      cleanup.add(conversation.list.subscribe(note));
      cleanup.add(conversation.hidden.subscribe(note));
      note();
    }),
  );
  return () => cleanup.run();
}
