import type { SyncReply } from "@/server/api/records";
import { toTimestamp } from "@/stores/chats";
import type { RowList } from "../types";
import { isHeard } from "./others";

/** Counts what others wrote since a jump has led away from the newest messages. */
export class Behind {
  /** When the newest message was written that could be seen before; null while the list ends with the newest. */
  #since: number | null = null;
  readonly #ids = new Set<string>();

  /** Counts from the newest message of the list; from `now` where the list is empty. */
  leave(list: RowList | null, now: string): void {
    if (this.#since !== null) return;
    const newest = list?.order.findLast((key) => !list.byKey.get(key)!.delivery);
    this.#since = toTimestamp(newest ? list?.byKey.get(newest)?.created_at : now);
  }

  arrive(): void {
    this.#since = null;
    this.#ids.clear();
  }

  /** Adds new messages and gives their number. A sync also names older ones that only changed: those don't count. */
  count({ messages, deleted }: Pick<SyncReply, "messages" | "deleted">): number {
    for (const message of messages) {
      if (isHeard(message) && toTimestamp(message.created_at) > (this.#since ?? 0)) this.#ids.add(message.id);
    }
    for (const id of deleted) this.#ids.delete(String(id));
    return this.#ids.size;
  }
}
