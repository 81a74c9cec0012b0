import { shownOf } from "@/components/conversation/row";
import type { WindowState } from "@/components/conversation/state";
import { isUserBlocked } from "@/stores/blocked";
import { authorOf, type Row } from "@/stores/conversation";

/** The message; in a secret chat with its decrypted text. */
export function readRow({ conversation }: WindowState, key: string): Row | undefined {
  const row = conversation.list.get()?.byKey.get(key);
  return row && shownOf(row);
}

/** What the feed shows of the chat, as far as it is loaded: nothing deleted, and nothing of blocked people. */
export function shownRows({ conversation }: WindowState): Row[] {
  const list = conversation.list.get();
  const hidden = conversation.hidden.get();
  return (list?.order ?? [])
    .map((key) => shownOf(list!.byKey.get(key)!))
    .filter((row) => !hidden.has(row._key) && !row.deleted_for_all && !isUserBlocked(authorOf(row)));
}

/** The rows with these keys in the chat's own order, the oldest first. */
export function rowsInOrder({ conversation }: WindowState, keys: Iterable<string>): Row[] {
  const list = conversation.list.get();
  const wanted = new Set(keys);
  return (list?.order ?? []).flatMap((key) => (wanted.has(key) ? shownOf(list!.byKey.get(key)!) : []));
}

/** The messages that are drawn together with this one. */
export function albumOf(state: WindowState, key: string): Row[] {
  const row = readRow(state, key);
  if (!row) return [];
  const { album_id } = row;
  if (!album_id) return [row];
  const keys = state.conversation.list.get()?.order ?? [];
  return rowsInOrder(state, keys).filter((other) => other.album_id === album_id);
}

/** Keys of the messages with the rest of their albums. */
export const withAlbums = (state: WindowState, keys: Iterable<string>): string[] => [
  ...new Set([...keys].flatMap((key) => albumOf(state, key).map(({ _key }) => _key))),
];

/** An album counts as one. */
export const countRows = (rows: readonly Row[]): number =>
  new Set(rows.map(({ album_id, _key }) => album_id || _key)).size;
