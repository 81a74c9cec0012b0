/**
 * An unsent message goes out from the tab in which it was written. The other tabs show it too, and pass on what the
 * user does with it there. Never for secret chats.
 */
import { after, Cleanup, listen } from "@/platform/cleanup";
import { pageId } from "@/platform/last-run";
import { type Job, jobs, rowOf } from "./jobs";
import type { Conversation, Outbox, Row } from "./types";

/** Other tabs hear only of messages that wait longer: most have arrived before. */
const TELL_AFTER_MS = 1000;

/** What the tab that sends a message is to do with it. */
export type Order =
  | { act: "retry" | "cancel" | "remove"; key: string }
  | { act: "change"; key: string; words: Parameters<Outbox["change"]>[2] };

/** `page` names the sender: a page hears its own messages on the channel as well. */
type Word = "ask" | Order | { page: string; key: string; row: Row | null };

function openChannel({ chatId, kind }: Conversation): BroadcastChannel | null {
  const isOpenKind = kind.get() !== null && kind.get() !== "secret";
  return isOpenKind && typeof BroadcastChannel !== "undefined"
    ? new BroadcastChannel(`velk-messages:${chatId}`)
    : null;
}

/** Tells the other tabs how a message of this one is, and obeys them, until undone. */
export function tellOtherTabs(job: Job, obey: (order: Order) => void): () => void {
  const cleanup = new Cleanup();
  const begin = () => {
    const channel = openChannel(job.conversation);
    if (!channel) return;
    let told: Row | null | undefined;
    const tell = () => {
      const row = rowOf(job) ?? null;
      if (row !== told) channel.postMessage({ page: pageId, key: job.key, row } satisfies Word);
      told = row;
    };
    cleanup.add(() => {
      tell();
      channel.close();
    });
    cleanup.add(job.conversation.list.subscribe(tell));
    cleanup.add(
      listen(channel, "message", ({ data }: MessageEvent<Word>) => {
        if (data === "ask") {
          told = undefined;
          tell();
        } else if ("act" in data && data.key === job.key) obey(data);
      }),
    );
    tell();
  };
  cleanup.add(after(TELL_AFTER_MS, begin));
  return () => cleanup.run();
}

/** Shows what other tabs send to a chat, until undone. */
export function showOtherTabs(conversation: Conversation): () => void {
  const channel = openChannel(conversation);
  if (!channel) return () => {};
  const { list } = conversation;
  const waiting = new Map<string, Row>();
  // one that this tab has taken over from a closed one stays: without its row it would count as sent
  const isElsewhere = (key: string) => !jobs.has(key) && list.get()?.byKey.get(key)?.delivery !== undefined;
  // without the messages before them the copies would look like the whole chat
  let isKnown = list.get() !== null;
  const showFirst = () => {
    const held = list.get();
    if (isKnown || !held) return;
    isKnown = true;
    conversation.add([...waiting.values()].filter(({ _key }) => !held.byKey.get(_key)));
  };
  const take = (key: string, row: Row | null) => {
    const held = list.get()?.byKey.get(key);
    // the message has arrived already: its copy must not cover it
    if (held && !held.delivery) {
      waiting.delete(key);
      return;
    }
    if (row?.delivery) {
      waiting.set(key, row);
      if (held) conversation.change(key, () => row);
      else if (isKnown) conversation.add([row]);
      return;
    }
    waiting.delete(key);
    if (!held) return;
    if (row) conversation.settle(key, row);
    else conversation.remove([key]);
  };
  const cleanup = new Cleanup();
  cleanup.add(() => channel.close());
  cleanup.add(() => conversation.remove([...waiting.keys()].filter(isElsewhere)));
  cleanup.add(list.subscribe(showFirst));
  cleanup.add(
    listen(channel, "message", ({ data }: MessageEvent<Word>) => {
      if (typeof data !== "object" || !("row" in data) || data.page === pageId) return;
      if (!jobs.has(data.key)) take(data.key, data.row);
    }),
  );
  channel.postMessage("ask" satisfies Word);
  return () => cleanup.run();
}

/** Passes an order on to the tab that sends the message; false when no other tab does. */
export function orderElsewhere(conversation: Conversation, order: Order): boolean {
  const isElsewhere = !jobs.has(order.key) && conversation.list.get()?.byKey.get(order.key)?.delivery;
  const channel = isElsewhere && openChannel(conversation);
  if (!channel) return false;
  channel.postMessage(order);
  channel.close();
  return true;
}
