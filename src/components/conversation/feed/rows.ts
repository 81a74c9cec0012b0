import type { MessageRowProps, Place } from "@/components/conversation/row";
import { authorOf, type Row, type RowList } from "@/stores/conversation";

export type FeedRow = Pick<MessageRowProps, "keys" | "place">;

/** Messages of one send that are drawn as one. */
const albumOf = (row: Row): string | null | undefined =>
  row.sticker || row.voice_url || row.video_url ? null : row.album_id;

/** Without hidden rows; each album stands where its first message does. */
function fold(list: RowList, isHidden: (row: Row) => boolean): string[][] {
  const albums = new Map<string, string[]>();
  const rows: string[][] = [];
  for (const key of list.order) {
    const row = list.byKey[key]!;
    if (isHidden(row)) continue;
    const album = albumOf(row);
    const known = album && albums.get(album);
    if (known) known.push(key);
    else {
      const keys = [key];
      rows.push(keys);
      if (album) albums.set(album, keys);
    }
  }
  return rows;
}

function isSameDay(a: Row, b: Row): boolean {
  const [one, other] = [new Date(a.created_at), new Date(b.created_at)];
  return one.toDateString() === other.toDateString();
}

const isSameRun = (a: Row | undefined, b: Row | undefined): boolean =>
  a !== undefined && b !== undefined && authorOf(a) === authorOf(b) && isSameDay(a, b);

const isSamePlace = (a: Place, b: Place): boolean =>
  (Object.keys(a) as Array<keyof Place>).every((name) => a[name] === b[name]);

const isSameRow = (a: FeedRow, b: FeedRow): boolean =>
  a.keys.length === b.keys.length &&
  a.keys.every((key, at) => key === b.keys[at]) &&
  isSamePlace(a.place, b.place);

/**
 * The newest rows as the feed draws them, and how many stand above. Rows that say the same as before are the same
 * objects: only what changed is drawn anew.
 */
export function feedRows(
  list: RowList,
  {
    isHidden,
    count,
    unreadMarkId,
  }: { isHidden: (row: Row) => boolean; count: number; unreadMarkId: string | null },
  before: readonly FeedRow[],
): { rows: readonly FeedRow[]; above: number } {
  const folded = fold(list, isHidden);
  const above = Math.max(0, folded.length - count);
  const drawn = folded.slice(above);
  const firsts = drawn.map(([key = ""]) => list.byKey[key]!);
  const known = new Map(before.map((row) => [row.keys[0], row]));
  const rows = drawn.map((keys, at): FeedRow => {
    const [previous, row, next] = [firsts[at - 1], firsts[at]!, firsts[at + 1]];
    const place: Place = {
      newDay: !previous || !isSameDay(previous, row),
      firstOfRun: !isSameRun(previous, row),
      lastOfRun: !isSameRun(row, next),
      forwardRun: false,
      unreadMark: row._key === unreadMarkId,
    };
    const held = known.get(keys[0]);
    return held && isSameRow(held, { keys, place }) ? held : { keys, place };
  });
  return { rows, above };
}
