import { onLatest, ownProfile, toTimestamp } from "@/stores/chats";
import { summaryOf } from "../previews";
import type { Conversation, Row, RowList } from "../types";
import { loaderOf } from "./loader";
import { isHeard } from "./others";

const ownId = (): string => ownProfile.get()?.id ?? "";

/** The newest message that the server has, of those that are meant. */
export function findNewest(
  list: RowList | null,
  isMeant: (row: Row) => boolean = () => true,
): Row | undefined {
  if (!list || list.hasNewer) return undefined;
  const key = list.order.findLast((each) => !list.byKey[each]!.delivery && isMeant(list.byKey[each]!));
  return list.byKey[key ?? ""];
}

/** Tells the chat list of the newest message, until undone. */
export function reportLatest(conversation: Conversation): () => void {
  let reported = "";
  const report = () => {
    const newest = findNewest(conversation.list.get());
    const summary = newest && summaryOf(newest, ownId());
    const said = JSON.stringify(summary ?? null);
    if (!summary || said === reported) return;
    reported = said;
    onLatest(conversation.chatId, summary);
  };
  report();
  return conversation.list.subscribe(report);
}

/** What others wrote after that time; copies carry the device's clock. */
export function writtenSince(list: RowList, since: number): Row[] {
  const isOld = (row: Row) => !row.delivery && toTimestamp(row.created_at) <= since;
  const from = list.order.findLastIndex((key) => isOld(list.byKey[key]!)) + 1;
  return list.order
    .slice(from)
    .map((key) => list.byKey[key]!)
    .filter((row) => !row.delivery && isHeard(row));
}

/**
 * Hands over what others write from now on, until undone. What had come before the chat was opened isn't new: the first
 * answer brings it.
 */
export function watchArrivals(chatId: string, welcome: (rows: readonly Row[]) => void): () => void {
  const loader = loaderOf(chatId);
  const { list } = loader.conversation;
  const newestAt = () => toTimestamp(findNewest(list.get())?.created_at);
  let stop = () => {};
  let isOver = false;
  void loader.answer().then(() => {
    if (isOver) return;
    let seenAt = newestAt();
    stop = list.subscribe(() => {
      const held = list.get();
      if (!held || held.hasNewer) return;
      const rows = writtenSince(held, seenAt);
      seenAt = Math.max(seenAt, newestAt());
      if (rows.length > 0) welcome(rows);
    });
  });
  return () => {
    isOver = true;
    stop();
  };
}
