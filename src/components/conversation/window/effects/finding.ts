import { effectOfMessage } from "@/components/stickers/effects";
import { toTimestamp } from "@/stores/chats";
import { authorOf, type Row, type RowList } from "@/stores/conversation";

/** An action that came longer ago is read, not played. */
export const ACTION_EFFECT_MAX_AGE_MS = 120_000;

export interface Viewer {
  ownId: string;
  blocked: ReadonlySet<string>;
  hasSeen: (messageId: string) => boolean;
}

/** What others sent and this user hasn't seen play; own messages play as they are sent. */
function unseen(list: RowList | null, isMeant: (row: Row) => boolean, viewer: Viewer): Row[] {
  const rows = (list?.order ?? []).flatMap((key) => list!.byKey[key] ?? []);
  return rows.filter((row) => {
    const author = authorOf(row);
    const isFromOthers = author !== undefined && author !== viewer.ownId && !viewer.blocked.has(author);
    return isMeant(row) && isFromOthers && !row.delivery && !viewer.hasSeen(row.id);
  });
}

export const unseenEffects = (list: RowList | null, viewer: Viewer): Row[] =>
  unseen(list, (row) => !row.effect_seen && effectOfMessage(row) !== null, viewer);

export const unseenActions = (list: RowList | null, viewer: Viewer, now = Date.now()): Row[] =>
  unseen(
    list,
    ({ action, created_at }) => Boolean(action) && now - toTimestamp(created_at) < ACTION_EFFECT_MAX_AGE_MS,
    viewer,
  );

/** The own message that set off last, also while one reads far back in the history: no order holds it there. */
export const lastSent = (list: RowList | null): Row | undefined =>
  Object.values(list?.byKey ?? {}).findLast(({ delivery }) => delivery);

/** The only one of several that plays; of two at the same time the first. */
export const newestOf = <Entry extends Pick<Row, "created_at">>(rows: readonly Entry[]): Entry | undefined =>
  rows.reduce<Entry | undefined>(
    (best, row) => (best && toTimestamp(row.created_at) <= toTimestamp(best.created_at) ? best : row),
    undefined,
  );

/** When the oldest message was written that is held, ms since the epoch. */
export function beginningOf(list: RowList | null): number | undefined {
  const oldest = list?.byKey[list.order[0] ?? ""];
  return oldest && toTimestamp(oldest.created_at);
}
