import { translate } from "@/platform/i18n";
import { toast } from "@/platform/toast";
import { api } from "@/server/api";
import { readMessages, writeMessages } from "@/server/cache";
import { isGone } from "@/server/http";
import { dropChange } from "../changing";
import { conversationOf } from "../conversations";
import { outbox } from "../outbox";
import type { PendingDelete } from "./deletions";

const MOST_AT_ONCE = 4;

/** A message that has to go. */
export interface Doomed {
  key: string;
  /** The server's id; null when the message was still on its way as somebody deleted it. */
  id: string | null;
}

/** Runs `act` for each in order, a few at a time. */
async function eachInParallel<T>(items: readonly T[], act: (item: T) => Promise<void>): Promise<void> {
  const waiting = [...items];
  const work = async () => {
    for (let next = waiting.shift(); next !== undefined; next = waiting.shift()) await act(next);
  };
  await Promise.all(Array.from({ length: MOST_AT_ONCE }, work));
}

/** Removes them from the disk: the next start shows its copy before it has asked the server. */
async function forgetStored(chatId: string, ids: ReadonlySet<string>): Promise<void> {
  const stored = await readMessages(chatId);
  const messages = stored?.messages.filter(({ id }) => !ids.has(id));
  if (!stored || messages?.length === stored.messages.length) return;
  await writeMessages(chatId, messages ?? [], stored.syncedAt, stored.hasMore);
}

/** The messages stay hidden until the server has answered; those that it keeps come back. */
export async function removeMessagesInParallel(
  { chatId, doomed, scope }: Pick<PendingDelete, "chatId" | "scope"> & { doomed: readonly Doomed[] },
  { keepalive }: { keepalive: boolean },
): Promise<void> {
  const conversation = conversationOf(chatId);
  const removed = new Set<string>();
  const kept: string[] = [];
  const remove = async ({ key, id }: Doomed) => {
    const row = conversation.rowOf(key);
    const known = id ?? (row && !row.delivery ? row.id : null);
    if (!known) {
      // the outbox finds out whether it has arrived, and deletes it then
      outbox.remove(chatId, [key]);
      return;
    }
    try {
      await api.removeMessage.with({ keepalive })(known, scope);
    } catch (error) {
      if (!isGone(error)) {
        kept.push(key);
        return;
      }
    }
    removed.add(known);
    dropChange(known);
    // taken like a deletion that the server tells of: an older answer then can't bring it back
    conversation.take({ from: "sync", messages: [], deleted: [known] });
  };
  if (keepalive) await Promise.all(doomed.map(remove));
  else await eachInParallel(doomed, remove);
  if (kept.length > 0) {
    conversation.hide(kept, false);
    const kind = conversation.kind.get();
    const isPost = kind === "channel" || kind === "wall";
    toast.error(translate(isPost ? "Не удалось удалить пост" : "Не удалось удалить"));
  }
  await forgetStored(chatId, removed);
}
