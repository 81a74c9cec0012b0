/*
 * Drives the list of one chat against a stubbed fetch, on a fake clock that starts at NOW.
 * Requests for scheduled messages are noted by method in `asked` and answered by `answer`, which
 * the tests swap midway to play a slow, failing or changed server; other requests get an empty
 * object.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { ScheduledMessage } from "@/server/api/records";
import { forgetSharedReads } from "@/server/http";
import { nextLookMs, ScheduledList } from "./ScheduledList";

const NOW = Date.parse("2027-01-20T12:00:00Z");
const MINUTE = 60_000;
const at = (minutes: number) => new Date(NOW + minutes * MINUTE).toISOString();
const waiting = (id: string, minutes: number, error?: string): ScheduledMessage => ({
  id,
  content: id,
  send_at: at(minutes),
  ...(error && { error }),
});

let kept: ScheduledMessage[];
let asked: string[];
let answer: (method: string, body: Partial<ScheduledMessage>) => Response | Promise<Response>;

beforeEach(() => {
  vi.useFakeTimers({ now: NOW });
  vi.stubGlobal("localStorage", { getItem: () => "token", setItem() {}, removeItem() {} });
  kept = [];
  asked = [];
  answer = () => Response.json({ scheduled: kept });
  vi.stubGlobal("fetch", async (url: string, { method = "GET", body }: RequestInit = {}) => {
    if (!url.includes("/scheduled/")) return Response.json({});
    asked.push(method);
    forgetSharedReads();
    return answer(method, JSON.parse((body as string) ?? "{}"));
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const idsIn = (list: ScheduledList) => list.items.get().map(({ id }) => id);
/**
 * Lets pending promises and due timers finish without moving the clock.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

// An overdue "a" gives -60 s + 12 s = -48 s, which is raised to 3 s; two days are cut to one.
// Messages with an error are passed over, and when nothing else is left no look is planned.
it.each([
  [[waiting("a", 10)], 10 * MINUTE + 12_000],
  [[waiting("a", 2 * 24 * 60)], 24 * 60 * MINUTE],
  [[waiting("a", -1), waiting("b", 5)], 3000],
  [[waiting("a", -60, "Нельзя"), waiting("b", 5)], 5 * MINUTE + 12_000],
  [[waiting("a", 5, "Нельзя")], null],
])("looks again when the next one must have gone", (items, ms) => expect(nextLookMs(items, NOW)).toBe(ms));

it("asks for what is overdue until it has gone, and no longer than somebody looks", async () => {
  kept = [waiting("late", -1)];
  const list = new ScheduledList("chat");
  const stop = list.follow();
  await vi.advanceTimersByTimeAsync(6500);
  // The looks come at 0, 3 and 6 seconds.
  expect(asked).toHaveLength(3);
  answer = () => Response.json({}, { status: 400 });
  // The fourth look, at 9 seconds, fails but still plans the next. The fifth finds an empty list,
  // which ends the asking, so the count stays at 5 for the rest of the hour.
  await vi.advanceTimersByTimeAsync(3000);
  expect(idsIn(list)).toEqual(["late"]); // a failed look says nothing
  answer = () => Response.json({ scheduled: [] });
  await vi.advanceTimersByTimeAsync(60 * MINUTE);
  expect([idsIn(list), asked.length]).toEqual([[], 5]);
  stop();
  kept = [waiting("late", -1)];
  await vi.advanceTimersByTimeAsync(60 * MINUTE);
  expect(asked).toHaveLength(5);
});

it("keeps its order through changes, one at a time, and no older list takes them back", async () => {
  const list = new ScheduledList("chat");
  let giveList = (_: Response) => {};
  // Holds back the first list until giveList is called, so that changes can overtake it.
  answer = () =>
    new Promise((resolve) => {
      giveList = resolve;
    });
  const stop = list.follow();
  await settle();
  answer = (_, { content, send_at }) => Response.json({ ...waiting(content ?? "a", 0), send_at });
  const adding = list.add({ content: "b", send_at: at(20) });
  // The first add is not awaited, so the list is still busy and refuses this one without a
  // request.
  expect(await list.add({ content: "x", send_at: at(5) })).toBe(false);
  expect(await adding).toBe(true);
  await list.add({ content: "a", send_at: at(30) });
  expect(idsIn(list)).toEqual(["b", "a"]);

  answer = () => Response.json({ scheduled: [waiting("b", 20), waiting("a", 30)] });
  // The held list was asked for before both adds. It is dropped for being out of date, and the
  // list is asked for again, which the answer set just above serves.
  giveList(Response.json({ scheduled: [] }));
  await settle();
  expect(idsIn(list)).toEqual(["b", "a"]);

  answer = (_, { send_at }) => Response.json({ ...waiting("a", 0), send_at });
  await list.move("a", new Date(at(10)));
  expect(idsIn(list)).toEqual(["a", "b"]);
  stop();
});

it("schedules a text once when only the answer was lost, and the same text again when it is meant", async () => {
  const list = new ScheduledList("chat");
  const names: unknown[] = [];
  // One status for each POST: the first fails, so its id is used again for the same text. After a
  // success the same text is a new message and gets a new id.
  const statuses = [500, 200, 200];
  answer = (method, body) => {
    if (method === "GET") return Response.json({ scheduled: [] });
    names.push((body as { client_id?: string }).client_id);
    return Response.json(waiting("a", 20), { status: statuses.shift() });
  };
  const add = () => list.add({ content: "a", send_at: at(20) });
  await expect(add()).rejects.toThrow();
  await add();
  await add();
  expect(names[0]).toBe(names[1]);
  expect(names[2]).not.toBe(names[1]);
});

it("lists what the server has after a change that it made without answering", async () => {
  const list = new ScheduledList("chat");
  answer = (method) => {
    if (method === "GET") return Response.json({ scheduled: kept });
    // The change is made before the 504 goes out, so the server and the client disagree until the
    // list is loaded again.
    kept = method === "POST" ? [waiting("a", 20)] : [];
    return Response.json({}, { status: 504 });
  };
  await expect(list.add({ content: "a", send_at: at(20) })).rejects.toThrow();
  // The rejected change has started a reload without waiting for it; this lets it finish.
  await settle();
  expect(idsIn(list)).toEqual(["a"]);
  await expect(list.remove("a")).rejects.toThrow();
  await settle();
  expect(idsIn(list)).toEqual([]);
});
