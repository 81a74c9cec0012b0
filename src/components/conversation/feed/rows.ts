import type { MessageRowProps, RunPlace } from "@/components/conversation/row";
import { sortByPlace } from "@/platform/ids";
import { authorOf, changedSince, type Row, type RowList } from "@/stores/conversation";

export type FeedRow = Pick<MessageRowProps, "keys" | "place">;
/** The keys that one row draws: of a message, or of an album in its order. */
export type Folded = readonly string[];

/** Messages forwarded together are at most this far apart. */
const FORWARD_RUN_MS = 5000;

/** Messages sent together that are drawn as one. Not before they are decrypted: their files can't be shown. */
const albumOf = (row: Row): string | null | undefined =>
  row.sticker || row.voice_url || row.video_url || (row.cipher && row.opened?.state !== "ready")
    ? null
    : row.album_id;

/** Without those that are left out; each album stands where its first message does. */
export function foldRows(list: RowList, isLeftOut: (row: Row) => boolean): Folded[] {
  const albumsById = new Map<string, string[]>();
  const rows: Folded[] = [];
  for (const key of list.order) {
    const row = list.byKey.get(key)!;
    if (isLeftOut(row)) continue;
    const album = albumOf(row);
    const known = album && albumsById.get(album);
    if (known) known.push(key);
    else {
      const keys = [key];
      rows.push(keys);
      if (album) albumsById.set(album, keys);
    }
  }
  // by their order when sent: a file that failed at first and went out later keeps its place
  for (const keys of albumsById.values()) sortByPlace(keys, (key) => list.byKey.get(key)!.client_id ?? key);
  return rows;
}

const isSameStart = (start: readonly string[], order: readonly string[]): boolean =>
  start.length <= order.length && start.every((key, at) => key === order[at]);

/**
 * The same for a list that follows another one. Most messages change nothing but the end: only what is new is looked at,
 * however much of the history was read.
 */
export function foldNext(
  folded: readonly Folded[],
  before: RowList,
  list: RowList,
  isLeftOut: (row: Row) => boolean,
): readonly Folded[] {
  const changed = changedSince(before, list);
  const standsAsBefore = (key: string): boolean => {
    const [old, row] = [before.byKey.get(key), list.byKey.get(key)];
    if (!row) return false;
    if (!old) return albumOf(row) == null;
    const isSameIn = (read: (row: Row) => unknown) => read(old) === read(row);
    // an album's order follows from the names under which it was sent
    return [albumOf, authorOf, ({ client_id }: Row) => client_id].every(isSameIn);
  };
  if (!changed || !isSameStart(before.order, list.order) || ![...changed].every(standsAsBefore)) {
    return foldRows(list, isLeftOut);
  }
  const added = list.order.slice(before.order.length).filter((key) => !isLeftOut(list.byKey.get(key)!));
  return added.length === 0 ? folded : [...folded, ...added.map((key) => [key])];
}

/** Parsing dates is slow, and each row is compared with its neighbours again and again. */
const days = new WeakMap<Row, number>();

function dayOf(row: Row): number {
  let day = days.get(row);
  if (day === undefined) {
    day = new Date(row.created_at).setHours(0, 0, 0, 0);
    days.set(row, day);
  }
  return day;
}

const isSameRun = (a: Row | undefined, b: Row | undefined): boolean =>
  a !== undefined && b !== undefined && authorOf(a) === authorOf(b) && dayOf(a) === dayOf(b);

/** From whom and where a message was forwarded; empty when it wasn't. */
function forwardKey({ forwarded_chat, forwarded_from, forwarded_title }: Row): string {
  if (!forwarded_title && !forwarded_from) return "";
  return String(forwarded_chat?.id ?? forwarded_from?.id ?? forwarded_title);
}

const isSameForward = (a: Row | undefined, b: Row): boolean =>
  a !== undefined &&
  isSameRun(a, b) &&
  forwardKey(b) !== "" &&
  forwardKey(a) === forwardKey(b) &&
  Math.abs(Date.parse(a.created_at) - Date.parse(b.created_at)) <= FORWARD_RUN_MS;

const isSamePlace = (a: RunPlace, b: RunPlace): boolean =>
  (Object.keys(a) as Array<keyof RunPlace>).every((name) => a[name] === b[name]);

const isSameRow = (a: FeedRow, b: FeedRow): boolean =>
  a.keys.length === b.keys.length &&
  a.keys.every((key, at) => key === b.keys[at]) &&
  isSamePlace(a.place, b.place);

/**
 * The rows as they are drawn beside each other. Those that say the same as before are the same objects, and so is the
 * whole: only what changed is drawn anew.
 */
export function placeRows(
  folded: readonly Folded[],
  { byKey }: RowList,
  unreadMarkId: string | null,
  before: readonly FeedRow[],
): readonly FeedRow[] {
  const firsts = folded.map(([key = ""]) => byKey.get(key)!);
  const known = new Map(before.map((row) => [row.keys[0], row]));
  const rows = folded.map((keys, at): FeedRow => {
    const [previous, row, next] = [firsts[at - 1], firsts[at]!, firsts[at + 1]];
    const place: RunPlace = {
      newDay: !previous || dayOf(previous) !== dayOf(row),
      firstOfRun: !isSameRun(previous, row),
      lastOfRun: !isSameRun(row, next),
      forwardRun: isSameForward(previous, row),
      unreadMark: unreadMarkId !== null && keys.includes(unreadMarkId),
    };
    const held = known.get(keys[0]);
    return held && isSameRow(held, { keys, place }) ? held : { keys, place };
  });
  return rows.length === before.length && rows.every((row, at) => row === before[at]) ? before : rows;
}
