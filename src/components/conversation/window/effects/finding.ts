import { effectOfMessage } from "@/components/stickers/effects";
import { toTimestamp } from "@/stores/chats";
import { authorOf, changedSince, type Row, type RowList, rowsIn } from "@/stores/conversation";

/** An action that came longer ago is read, not played. */
const ACTION_EFFECT_MAX_AGE_MS = 120_000;

export interface Viewer {
  ownId: string;
  blocked: ReadonlySet<string>;
  hasSeen: (messageId: string) => boolean;
}

/** What others sent and this user hasn't seen play; own messages play as they are sent. */
function isUnseen(row: Row, viewer: Viewer): boolean {
  const author = authorOf(row);
  const isFromOthers = author !== undefined && author !== viewer.ownId && !viewer.blocked.has(author);
  return isFromOthers && !row.delivery && !viewer.hasSeen(row.id);
}

/** What came or changed since an earlier list: looking at a long history each time would take too long. */
export function rowsSince(before: RowList | null, list: RowList | null): readonly Row[] {
  if (!list) return [];
  const keys = (before && changedSince(before, list)) ?? list.order;
  return [...keys].flatMap((key) => list.byKey.get(key) ?? []);
}

export const unseenEffects = (rows: readonly Row[], viewer: Viewer): Row[] =>
  rows.filter(
    (row) => row.effect != null && !row.effect_seen && isUnseen(row, viewer) && effectOfMessage(row) !== null,
  );

export const unseenActions = (rows: readonly Row[], viewer: Viewer, now = Date.now()): Row[] =>
  rows.filter(
    (row) =>
      row.action != null &&
      now - toTimestamp(row.created_at) < ACTION_EFFECT_MAX_AGE_MS &&
      isUnseen(row, viewer),
  );

/** The own message that is being sent. While one reads far back in the history it isn't part of the order. */
export function lastSent(list: RowList | null): Row | undefined {
  if (!list) return undefined;
  const last = list.byKey.get(list.order.at(-1) ?? "");
  if (last?.delivery || !list.hasNewer) return last?.delivery && last;
  return rowsIn(list).findLast(({ delivery }) => delivery);
}

/** The only one of several that plays; of two at the same time the first. */
export const newestOf = <Entry extends Pick<Row, "created_at">>(rows: readonly Entry[]): Entry | undefined =>
  rows.reduce<Entry | undefined>(
    (best, row) => (best && toTimestamp(row.created_at) <= toTimestamp(best.created_at) ? best : row),
    undefined,
  );

/** When the oldest message was written that is held, ms since the epoch. */
export function beginningOf(list: RowList | null): number | undefined {
  const oldest = list?.byKey.get(list.order[0] ?? "");
  return oldest && toTimestamp(oldest.created_at);
}
