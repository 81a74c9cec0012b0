import { afterNews } from "@/platform/after-paint";
import { onLatest, toTimestamp } from "@/stores/chats";
import { ownProfile } from "@/stores/profile";
import { authorOf, summaryOf } from "../previews";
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
  const key = list.order.findLast(
    (each) => !list.byKey.get(each)!.delivery && isMeant(list.byKey.get(each)!),
  );
  return list.byKey.get(key ?? "");
}

/** Tells the chat list of the newest message once that stands in the window, until undone. */
export function reportLatest(conversation: Conversation, isInSight: boolean): () => void {
  let reported = "";
  let isWaiting = false;
  const report = () => {
    isWaiting = false;
    const newest = findNewest(conversation.list.get());
    const summary = newest && summaryOf(newest, ownId());
    const said = JSON.stringify(summary ?? null);
    if (!summary || said === reported) return;
    reported = said;
    onLatest(conversation.chatId, summary);
  };
  report();
  const stop = conversation.list.subscribe(() => {
    if (isWaiting) return;
    isWaiting = true;
    afterNews(() => isWaiting && report(), isInSight);
  });
  return () => {
    stop();
    if (isWaiting) report();
  };
}

/** Messages on the server newer than this time. Copies don't count: their time is this device's clock. */
function arrivedSince(list: RowList, since: number): Row[] {
  const isOld = (row: Row) => !row.delivery && toTimestamp(row.created_at) <= since;
  const from = list.order.findLastIndex((key) => isOld(list.byKey.get(key)!)) + 1;
  return list.order
    .slice(from)
    .map((key) => list.byKey.get(key)!)
    .filter((row) => !row.delivery);
}

/** What others wrote after that time. */
export const writtenSince = (list: RowList, since: number): Row[] =>
  arrivedSince(list, since).filter(isHeard);

/**
 * Hands over what others write from now on, until undone. `tellOwn` runs for messages that the user wrote elsewhere: on
 * another device, or by forwarding. Messages from before the chat was opened aren't new, though the first answer brings
 * them.
 */
export function watchArrivals(
  chatId: string,
  welcome: (rows: readonly Row[]) => void,
  tellOwn = () => {},
): () => void {
  const loader = loaderOf(chatId);
  const { list } = loader.conversation;
  const newestAt = () => toTimestamp(findNewest(list.get())?.created_at);
  let stop = () => {};
  let isOver = false;
  void loader.answer().then(() => {
    if (isOver) return;
    let seenAt = newestAt();
    let before = list.get();
    stop = list.subscribe(() => {
      const [known, held] = [before, list.get()];
      before = held;
      if (!held || held.hasNewer) return;
      const arrived = arrivedSince(held, seenAt);
      seenAt = Math.max(seenAt, newestAt());
      const rows = arrived.filter(isHeard);
      if (rows.length > 0) welcome(rows);
      // messages sent from here were in the list before, and those that return after a jump aren't new
      const isNew = (row: Row) => known?.hasNewer === false && !known.byKey.get(row._key);
      if (arrived.some((row) => authorOf(row) === ownId() && isNew(row))) tellOwn();
    });
  });
  return () => {
    isOver = true;
    stop();
  };
}
