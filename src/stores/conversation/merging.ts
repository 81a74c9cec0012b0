import { keepIdentity } from "@/platform/identity";
import type { Message } from "@/server/api/records";
import { toTimestamp } from "@/stores/chats";
import { RowsByKey, rowsIn } from "./rows-by-key";
import type { Page, Row, RowList } from "./types";

type Rows = RowList["byKey"];

/** A chat's rows in memory, unless somebody reads older messages: every new message copies the order of all. */
const MOST_HELD = 1500;
/** As many as the next start finds on the disk. */
const KEPT = 600;

export const EMPTY_LIST: RowList = { order: [], byKey: RowsByKey.of([]), hasOlder: false, hasNewer: false };

/** Times are compared as the server wrote them: a date object knows no more than milliseconds. */
function isLater(a: Pick<Message, "created_at">, b: Pick<Message, "created_at">): boolean {
  const difference = toTimestamp(a.created_at) - toTimestamp(b.created_at);
  return difference === 0 ? a.created_at > b.created_at : difference > 0;
}

/** The keys of rows whose key isn't their message's id, by that id. */
const renamed = new WeakMap<Rows, ReadonlyMap<string, string>>();
const NOTHING: ReadonlySet<string> = new Set();

interface Step {
  before: Rows;
  changed: ReadonlySet<string>;
}
/** What changed from one list to the next. Only for the newest list: each entry keeps the rows before it in memory. */
const steps = new WeakMap<Rows, Step>();

/** The keys of the rows that differ between two lists; null where only comparing all rows could tell. */
export function changedSince(before: RowList, after: RowList): ReadonlySet<string> | null {
  if (before.byKey === after.byKey) return NOTHING;
  const step = steps.get(after.byKey);
  return step?.before === before.byKey ? step.changed : null;
}

/** Notes which keys changed: comparing all rows would take longer the more there are. */
function noteStep(before: Rows, after: Rows, changed: ReadonlySet<string>): void {
  steps.delete(before);
  steps.set(after, { before, changed });
  const known = renamed.get(before);
  if (!known) return;
  const next = new Map(known);
  for (const key of changed) {
    const [old, row] = [before.get(key), after.get(key)];
    if (old && next.get(old.id) === key) next.delete(old.id);
    if (row && row.id !== key) next.set(row.id, key);
  }
  renamed.set(after, next);
}

export function keyOfId({ byKey }: RowList, id: string): string | undefined {
  if (byKey.get(id)?.id === id) return id;
  let keys = renamed.get(byKey);
  if (!keys) {
    keys = new Map(rowsIn({ byKey }).flatMap((row) => (row._key === row.id ? [] : [[row.id, row._key]])));
    renamed.set(byKey, keys);
  }
  return keys.get(id);
}

/** The rows of messages that aren't held yet, by message id, where that isn't the row's key. */
export type Keys = ReadonlyMap<string, string>;
const NO_KEYS: Keys = new Map();

/** The key for a message's row: never that of a row which holds another message of the server. */
function keyFor(list: RowList, byKey: Rows, keys: Keys, { id }: Message): string {
  const key = keyOfId(list, id) ?? keys.get(id) ?? id;
  const held = byKey.get(key) ?? list.byKey.get(key);
  return held && !held.delivery && held.id !== id ? `${id}/` : key;
}

/** The server's record laid over the held row. From now on the row counts as sent. */
function withRecord(held: Row | undefined, message: Message, _key: string): Row {
  if (!held) return { ...message, _key };
  const { delivery: _delivery, source: _source, ...row } = held;
  return keepIdentity(held, { ...row, ...message, _key });
}

/** Rows under way come last, in the order in which they were sent. */
const copiesIn = (byKey: Rows): string[] => byKey.keys().filter((key) => byKey.get(key)?.delivery);

/** The order's sent rows and its copies. Far back in the history the order has no copies: there all of them count. */
function splitOrder({ order, byKey, hasNewer }: RowList): { sent: string[]; copies: string[] } {
  if (hasNewer) return { sent: [...order], copies: copiesIn(byKey) };
  const end = order.findLastIndex((key) => !byKey.get(key)?.delivery) + 1;
  return { sent: order.slice(0, end), copies: order.slice(end) };
}

/** Puts a key where its time belongs, behind others of the same time; it is most often the newest. */
function insert(order: string[], byKey: Rows, key: string): void {
  const isBehind = (at: number) => isLater(byKey.get(order[at]!)!, byKey.get(key)!);
  let [low, high] = [0, order.length];
  if (high > 0 && !isBehind(high - 1)) low = high;
  while (low < high) {
    const middle = Math.floor((low + high) / 2);
    if (isBehind(middle)) high = middle;
    else low = middle + 1;
  }
  order.splice(low, 0, key);
}

const isSameOrder = (a: readonly string[], b: readonly string[]): boolean =>
  a.length === b.length && a.every((key, at) => key === b[at]);

/** The next list, or the held one when both say the same. */
function keepList(held: RowList, next: RowList): RowList {
  const isSame =
    held.hasOlder === next.hasOlder &&
    held.hasNewer === next.hasNewer &&
    isSameOrder(held.order, next.order) &&
    isSameOrder(copiesIn(held.byKey), copiesIn(next.byKey)) &&
    next.order.every((key) => held.byKey.get(key) === next.byKey.get(key));
  return isSame ? held : next;
}

function replaceAll(
  held: RowList,
  { messages, hasOlder, hasNewer, asOf }: Extract<Page, { from: "newest" | "jump" }>,
  keys: Keys,
): RowList {
  const byKey = RowsByKey.of([]);
  const order: string[] = [];
  const names = new Map<string, string>();
  const put = (key: string, row: Row) => {
    byKey.set(key, row);
    if (row.id !== key) names.set(row.id, key);
  };
  const take = (key: string, row: Row) => {
    const isKnown = byKey.get(key);
    put(key, row);
    if (!isKnown) insert(order, byKey, key);
  };
  for (const message of messages) {
    const key = keyFor(held, byKey, keys, message);
    take(key, withRecord(byKey.get(key) ?? held.byKey.get(key), message, key));
  }
  const others = rowsIn(held).filter(({ _key }) => !byKey.get(_key));
  for (const row of others) {
    if (row.delivery) put(row._key, row);
    // a message newer than the answer came while that was under way
    else if (asOf && !held.hasNewer && isLater(row, { created_at: asOf })) take(row._key, row);
  }
  // prepared here: looking for them when the first message arrives would delay that
  renamed.set(byKey, names);
  return { order: hasNewer ? order : [...order, ...copiesIn(byKey)], byKey, hasOlder, hasNewer };
}

/** Whether a message that isn't held may be added: never behind a gap in the history. */
function mayAdd(page: Page, list: RowList, oldest: Row | undefined, message: Message): boolean {
  if (page.from === "older" || page.from === "newer") return true;
  return !list.hasNewer && !(list.hasOlder && oldest && isLater(oldest, message));
}

/** Copies the rows only when something is new: most answers bring just what live events have brought before. */
function mergeInto(held: RowList, page: Page, keys: Keys): RowList {
  let byKey: Rows = held.byKey;
  let copy: RowsByKey | null = null;
  const changed = new Set<string>();
  const put = (key: string, row?: Row) => {
    copy ??= held.byKey.copy();
    byKey = copy;
    changed.add(key);
    copy.set(key, row);
  };
  const { sent, copies } = splitOrder(held);
  const oldest = held.byKey.get(sent[0] ?? "");
  for (const message of page.messages) {
    const key = keyFor(held, byKey, keys, message);
    const row = byKey.get(key);
    if (row && !row.delivery) {
      const next = page.from === "live" ? row : withRecord(row, message, key);
      if (next !== row) put(key, next);
    } else if (mayAdd(page, held, oldest, message)) {
      put(key, withRecord(row, message, key));
      insert(sent, byKey, key);
    }
    // the copy's message has arrived, but belongs to a part of the history that isn't shown
    else if (row) put(key);
  }
  const hasOlder = page.from === "older" ? page.hasMore : held.hasOlder;
  const hasNewer = page.from === "newer" ? page.hasMore : held.hasNewer;
  if (changed.size === 0 && hasOlder === held.hasOlder && hasNewer === held.hasNewer) return held;
  if (changed.size > 0) noteStep(held.byKey, byKey, changed);
  const order = hasNewer ? sent : [...sent, ...copies.filter((key) => byKey.get(key)?.delivery)];
  return { order, byKey, hasOlder, hasNewer };
}

/** A damaged record costs its own row and not the chat. */
const isSound = (message: Message | null | undefined): boolean =>
  typeof message?.id === "string" && typeof message.created_at === "string";

/** Folds in what the server sent, but for what is known to be deleted: an answer may be older than that news. */
export function mergeMessages(
  list: RowList | null,
  page: Page,
  gone: ReadonlySet<string>,
  keys = NO_KEYS,
): RowList {
  const held = list ?? EMPTY_LIST;
  const messages = page.messages.filter((message) => isSound(message) && !gone.has(message.id));
  if (page.from !== "newest" && page.from !== "jump") return mergeInto(held, { ...page, messages }, keys);
  const next = replaceAll(held, { ...page, messages }, keys);
  return list ? keepList(list, next) : next;
}

/** Own messages that the server doesn't know yet. */
export function mergeById(list: RowList | null, copies: readonly Row[]): RowList {
  const held = list ?? EMPTY_LIST;
  if (copies.length === 0) return held;
  const added = new Map(copies.map((copy) => [copy._key, copy]));
  const byKey = held.byKey.copy();
  for (const [key, copy] of added) byKey.set(key, copy);
  noteStep(held.byKey, byKey, new Set(added.keys()));
  const { sent, copies: before } = splitOrder(held);
  const others = sent.filter((key) => !added.has(key));
  return {
    ...held,
    byKey,
    order: held.hasNewer ? others : [...others, ...new Set([...before, ...added.keys()])],
  };
}

/**
 * Puts the server's answer in the place of its copy. Where a sync has brought the message already, only the copy goes;
 * where the copy's row holds another message by now, both stay.
 */
export function settleCopy(list: RowList, key: string, answer: Message): RowList {
  const isCopy = list.byKey.get(key)?.delivery !== undefined;
  const known = keyOfId(list, answer.id);
  if (known !== undefined && known !== key) return isCopy ? dropRows(list, [key]) : list;
  return mergeInto(
    list,
    { from: known === undefined && !isCopy ? "live" : "sync", messages: [answer], deleted: [] },
    isCopy ? new Map([[answer.id, key]]) : NO_KEYS,
  );
}

/** Changes those rows for which `change` gives another record. */
export function changeRows(list: RowList, keys: readonly string[], change: (row: Row) => Row): RowList {
  let byKey: RowsByKey | null = null;
  const changed = new Set<string>();
  for (const key of keys) {
    const row = list.byKey.get(key);
    const next = row && keepIdentity(row, change(row));
    if (!next || next === row) continue;
    byKey ??= list.byKey.copy();
    byKey.set(key, next);
    changed.add(key);
  }
  if (!byKey) return list;
  noteStep(list.byKey, byKey, changed);
  return { ...list, byKey };
}

/** The words of a deleted message don't live on in its answers, which the server doesn't send again for that. */
export function unquote(list: RowList, deleted: ReadonlySet<string>): RowList {
  if (deleted.size === 0) return list;
  return changeRows(list, list.byKey.keys(), (row) => {
    const id = row.reply_to?.id;
    if (!id || !deleted.has(id)) return row;
    return { ...row, reply_to: { id, sender_username: "", preview: "Сообщение" } };
  });
}

export function dropRows(list: RowList, keys: readonly string[]): RowList {
  const going = new Set(keys.filter((key) => list.byKey.get(key)));
  if (going.size === 0) return list;
  const byKey = list.byKey.copy();
  for (const key of going) byKey.set(key, undefined);
  noteStep(list.byKey, byKey, going);
  return { ...list, byKey, order: list.order.filter((key) => !going.has(key)) };
}

/** Drops all but the newest rows of a long list; not while a copy is under way, whose message may be older. */
export function keepNewest(list: RowList): RowList {
  const { order, byKey, hasNewer } = list;
  if (order.length <= MOST_HELD || hasNewer || byKey.get(order.at(-1)!)!.delivery) return list;
  const kept = order.slice(-KEPT);
  return {
    order: kept,
    byKey: RowsByKey.of(kept.map((key) => byKey.get(key)!)),
    hasOlder: true,
    hasNewer,
  };
}
