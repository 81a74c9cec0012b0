/*
 * Checks the window's rules that are plain functions of their arguments, with nothing drawn: when
 * a swipe goes back, how big the header's pill is and when it wobbles, and which effects and
 * actions of messages still have to play. The last test builds one list of rows and runs the
 * finding functions over it, so a changed row there can alter several expectations.
 */
import { expect, it } from "vitest";
import { type Row, type RowList, RowsByKey } from "@/stores/conversation";
import { lastSent, newestOf, rowsSince, unseenActions, unseenEffects } from "./effects/finding";
import { pillSizeFor, wobbleFor } from "./header/pill-size";
import { isSwipeBack } from "./swipe-back";

// The way right must exceed both 70 px and 1.8 times the way up or down. 80 with 50 fails because
// 1.8 × 50 = 90; 100 with -90 shows that going up counts like going down.
it.each([
  [100, 20, true],
  [80, 50, false],
  [60, 0, false],
  [100, -90, false],
])("takes a swipe of %i to the right and %i down as a way back: %s", (dx, dy, expected) => {
  expect(isSwipeBack(dx, dy)).toBe(expected);
});

const room = { minWidth: 120, minHeight: 43, padX: 20, padY: 4.5 };
it("fits the pill around its words, and wobbles only when one notices the change", () => {
  expect(pillSizeFor({ w: 30, h: 20 }, room)).toEqual({ w: 120, h: 43 });
  // The width is rounded up before the padding is added: 151 + 2 × 20 = 191, and 50 + 2 × 4.5 =
  // 59. In the case above, 70 and 29 stay under the minimum, which wins.
  expect(pillSizeFor({ w: 150.2, h: 50 }, room)).toEqual({ w: 191, h: 59 });
  const before = { w: 150, h: 43 };
  const squeezes = (w: number, h: number) => wobbleFor(before, { w, h })?.[1]?.scale;
  // Changes of 5 in width and 3 in height are within the limits of 6 and 4, so there are no
  // keyframes at all.
  expect(squeezes(155, 46)).toBeUndefined();
  // Losing 13 in height squeezes the pill like gaining 20 in width: the larger of the two changes
  // decides, and a drop in height counts as widening.
  expect([squeezes(170, 43), squeezes(150, 30)]).toEqual(["1.035 0.93", "1.035 0.93"]);
  expect([squeezes(130, 43), squeezes(150, 60)]).toEqual(["0.97 1.06", "0.97 1.06"]);
});

it("plays the newest effect of others that wasn't seen, and no old action", () => {
  const now = Date.parse("2026-05-01T12:00:00Z");
  const action = { id: "a", emoji: "👋", name: "Махнуть", verb: "машет" };
  const rows: Array<Partial<Row> & { id: string; at: string }> = [
    { id: "own", at: "11:59:59", sender_id: "me", effect: "rain", action },
    { id: "blocked", at: "11:59:58", sender_id: "foe", effect: "rain", action },
    { id: "shown", at: "11:59:57", sender_id: "boris", effect: "rain", effect_seen: true },
    { id: "seen", at: "11:59:56", sender_id: "boris", effect: "rain", action },
    { id: "first", at: "11:59:50", sender_id: "boris", effect: "rain", action },
    { id: "second", at: "11:59:50", sender_id: "boris", effect: "burst", action },
    { id: "older", at: "11:50:00", sender_id: "boris", effect: "rage", action },
    { id: "plain", at: "11:59:55", sender_id: "boris" },
    { id: "long", at: "11:59:54", sender_id: "boris", effect: "rain", content: "x".repeat(101) },
  ];
  const byKey = RowsByKey.of(
    rows.map(({ at, ...row }) => ({
      content: "Бу!",
      ...row,
      _key: row.id,
      created_at: `2026-05-01T${at}Z`,
    })),
  );
  const list: RowList = { order: rows.map(({ id }) => id), byKey, hasOlder: false, hasNewer: false };
  const viewer = { ownId: "me", blocked: new Set(["foe"]), hasSeen: (id: string) => id === "seen" };
  const held = rowsSince(null, list);
  const effects = unseenEffects(held, viewer);
  expect(effects.map(({ id }) => id)).toEqual(["first", "second", "older"]);
  // "first" and "second" have the same time, so the tie goes to the one that comes earlier in the
  // list.
  expect(newestOf(effects)?.id).toBe("first");
  // "older" is ten minutes old: its effect still counts above, but its action is too old to play.
  expect(unseenActions(held, viewer, now).map(({ id }) => id)).toEqual(["first", "second"]);
  // also plays while one reads far back in the history
  const sending: Row = { ...byKey.get("own")!, _key: "sending", delivery: { state: "sending" } };
  byKey.set("sending", sending);
  expect(lastSent({ ...list, hasNewer: true })).toBe(sending);
  expect(lastSent({ ...list, order: ["long", "sending"] })).toBe(sending);
  // The map holds the sending row in all three calls. Here nothing newer is left to load and the
  // order doesn't name that row, so it isn't found.
  expect(lastSent(list)).toBeUndefined();
});
