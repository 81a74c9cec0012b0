import { useState } from "react";

/** By chat, in the order in which the rows stand. */
type RowKeys = ReadonlyMap<string, string>;

let jumps = 0;

/** Of rising numbers those that don't fit: seen from the front, what was passed; from the end, what has jumped. */
function passedAndJumped(places: ReadonlyArray<[id: string, before: number]>) {
  const passed: string[] = [];
  let highest = -1;
  for (const [id, before] of places) {
    if (before < highest) passed.push(id);
    else highest = before;
  }
  const jumped: string[] = [];
  let lowest = Number.POSITIVE_INFINITY;
  for (const [id, before] of [...places].reverse()) {
    if (before > lowest) jumped.push(id);
    else lowest = before;
  }
  return { passed, jumped };
}

/**
 * A row that rises to the top makes React take out and put back every row that it passes: their auras start anew, a
 * focused one loses the focus. With a new key the one row is made anew instead, and the others stay where they are.
 */
export function nextRowKeys(held: RowKeys, ids: readonly string[]): RowKeys {
  const before = new Map([...held.keys()].map((id, at) => [id, at]));
  const places = ids.flatMap((id): Array<[string, number]> => {
    const at = before.get(id);
    return at === undefined ? [] : [[id, at]];
  });
  const { passed, jumped } = passedAndJumped(places);
  const renewed = new Set(jumped.length < passed.length ? jumped : []);
  return new Map(
    ids.map((id) => {
      if (!renewed.has(id)) return [id, held.get(id) ?? id];
      jumps += 1;
      return [id, `${id}~${jumps}`];
    }),
  );
}

const isSameOrder = (held: RowKeys, ids: readonly string[]): boolean => {
  if (held.size !== ids.length) return false;
  let at = 0;
  for (const id of held.keys()) if (ids[at++] !== id) return false;
  return true;
};

export function useRowKeys(ids: readonly string[]): RowKeys {
  const [held, setHeld] = useState<RowKeys>(() => nextRowKeys(new Map(), ids));
  if (isSameOrder(held, ids)) return held;
  const next = nextRowKeys(held, ids);
  setHeld(next);
  return next;
}
