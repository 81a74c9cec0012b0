/*
 * Drives the log through its public functions: masking of secrets, cutting, counting, time stamps,
 * host events and the busy names. Before each test the module is imported anew under a stopped
 * clock, so entries, counters and busy names start empty and times can be foretold. A test writes
 * through appLog or a host event and then reads the formatted text back, not the inner state.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

/** A fresh log for each test: its entries live as long as the page. */
let log: typeof import("./index");

beforeEach(async () => {
  // Only Date is faked, so promises settle as usual. The clock must be set before the import,
  // because the log measures its times from a start taken there.
  vi.useFakeTimers({ toFake: ["Date"], now: 1_000_000 });
  vi.spyOn(console, "debug").mockImplementation(() => {});
  // Without this the import below would return the cached module, with the entries of the test
  // before.
  vi.resetModules();
  log = await import("./index");
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

/**
 * Drops the time and the level with the blanks after them: "+062:05.500 INFO  late" gives "late".
 */
const lastMessage = () => log.formatAppLog(1).replace(/^\S+ \S+\s+/, "");

/**
 * The last part holds "-" and "_", so a pattern of letters and digits alone would leave a rest of
 * the token in the entry.
 */
const JWT = `eyJ${"a".repeat(12)}.${"b".repeat(12)}.${"c-_".repeat(4)}`;

// In the nested bodies the closing quote has to be found at its own depth of escaping, since a
// quote inside the password carries more backslashes. Where the text breaks off there is no
// closing quote, and the mask runs to the end. The trim() is there because a raw template cannot
// end in a single backslash.
test.each<[string, unknown, string]>([
  ["a bearer token", "Authorization: Bearer abc.def-1_2 sent", "Authorization: Bearer *** sent"],
  ["a signed web token anywhere", `socket ${JWT} closed`, "socket ***jwt*** closed"],
  ["a secret field, any letter case", '{"Token" : "x", "page": 2}', '{"Token" : "***", "page": 2}'],
  ["a number is no secret", '{"token": 5}', '{"token": 5}'],
  ["a value with escaped quotes", String.raw`{"password":"a\"b\\","n":1}`, '{"password":"***","n":1}'],
  ["a value cut off by the text's end", String.raw`{"password":"hunter2\ `.trim(), '{"password":"***'],
  ["a signed address", "GET https://x/y?sig=abc&page=2 ok", "GET https://x/y?sig=***&page=2 ok"],
  ["an object", { refresh: "abc", n: 1 }, '{"refresh":"***","n":1}'],
  [
    "a body inside an object",
    { body: '{"password":"hunter2"}' },
    String.raw`{"body":"{\"password\":\"***\"}"}`,
  ],
  [
    "a body inside a text",
    JSON.stringify({ body: JSON.stringify({ password: 'hunter"2', n: 1 }) }),
    String.raw`{"body":"{\"password\":\"***\",\"n\":1}"}`,
  ],
  [
    "a body two texts deep, cut off",
    JSON.stringify([JSON.stringify([JSON.stringify({ Token: "hunter2" })])]).slice(0, -12),
    String.raw`["[\"{\\\"Token\\\":\\\"***`,
  ],
  ["an error", new TypeError("Bearer abc"), "TypeError: Bearer ***"],
  ["nothing", undefined, "undefined"],
])("writes %s without secrets", (_what, message, expected) => {
  log.appLog.info(message);
  expect(lastMessage()).toBe(expected);
});

test("masks before it cuts", () => {
  // The masked entry has 580 + 1 + 10 + 1 + 8 = 600 characters. Cutting to 600 first would keep
  // twelve letters of the token and no "y".
  log.appLog.info(`${"x".repeat(580)} Bearer ${"s".repeat(200)} ${"y".repeat(100)}`);
  expect(lastMessage()).toBe(`${"x".repeat(580)} Bearer *** ${"y".repeat(8)}`);
  // The password begins after 290 characters, so a cut soon after that would leave a piece of it
  // without its closing quote.
  expect(log.describeLogValue({ a: "x".repeat(270), password: "hunter2 and more" })).not.toContain("hunter");
});

test("describes what has no text of its own", () => {
  // JSON cannot hold a circle, and the second object has no toString either, so both ways of
  // making a text throw.
  const circle: Record<string, unknown> = {};
  circle.self = circle;
  expect(log.describeLogValue(circle)).toBe("[object Object]");
  expect(log.describeLogValue(Object.assign(Object.create(null), circle))).toBe("[object Object]");
});

test("keeps the newest 1500 entries and counts all", () => {
  // One entry more than fits: "entry 1" is dropped, but the total still counts it.
  for (let n = 1; n <= 1501; n++) log.appLog.info(`entry ${n}`);
  const lines = log.formatAppLog().split("\n");
  expect(lines).toHaveLength(1500);
  expect(lines[0]).toContain("entry 2");
  expect(log.appLogCount()).toBe(1501);
  expect(log.formatAppLog(300).split("\n")).toHaveLength(300);
});

test("writes the time since the start before each entry", () => {
  // 3,725,500 ms are 62 minutes and 5.5 seconds; the minutes run on past 60 instead of turning
  // into hours.
  vi.setSystemTime(1_000_000 + 3_725_500);
  log.appLog.info("late");
  expect(log.formatAppLog()).toBe("+062:05.500 INFO  late");
});

test("catches what the host reports, once, and still prints it", () => {
  const page = Object.assign(new EventTarget(), { visibilityState: "hidden" });
  const host = new EventTarget();
  vi.stubGlobal("window", host);
  vi.stubGlobal("document", page);
  vi.stubGlobal("navigator", { userAgent: "Test/1" });
  // The spies must stand before the hooks are installed. Set later, they would replace the hooked
  // functions and nothing would reach the log.
  const print = vi.spyOn(console, "warn").mockImplementation(() => {});
  const printed = vi.spyOn(console, "error").mockImplementation(() => {});

  log.installAppLogHooks();
  // A second set of listeners would double the lines expected below.
  log.installAppLogHooks();
  console.warn("slow", { ms: 5 });
  console.error(new Error("boom"));
  host.dispatchEvent(
    Object.assign(new Event("error"), { message: "oops", filename: "a.js", lineno: 3, colno: 7 }),
  );
  host.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason: new RangeError("far") }));
  host.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason: { code: 4 } }));
  page.dispatchEvent(new Event("visibilitychange"));
  host.dispatchEvent(new Event("offline"));
  host.dispatchEvent(new Event("online"));

  // The clock stands still, so the same time stamp can be taken off each line.
  expect(log.formatAppLog().replaceAll("+000:00.000 ", "").split("\n")).toEqual([
    "INFO  start Test/1",
    'WARN  slow {"ms":5}',
    "ERROR Error: boom",
    "ERROR uncaught oops @ a.js:3:7",
    "ERROR unhandled RangeError: far",
    'ERROR unhandled {"code":4}',
    "INFO  visibility hidden",
    "WARN  network offline",
    "INFO  network online",
  ]);
  expect(print).toHaveBeenCalledExactlyOnceWith("slow", { ms: 5 });
  expect(printed).toHaveBeenCalledOnce();
});

test("is busy until the last holder of a name has ended, also by a failure", async () => {
  // The promise runs its callback at once, so finish is the real resolve before the first runBusy.
  let finish = (_result: string) => {};
  const upload = new Promise<string>((resolve) => (finish = resolve));
  const running = log.runBusy("upload", () => upload);
  await expect(log.runBusy("upload", () => Promise.reject(new Error("cut")))).rejects.toThrow("cut");
  // Ending a name that nobody holds must not disturb "upload", which still has one of its two
  // holders.
  log.markBusy("call", false);
  expect(log.isBusy()).toBe(true);
  finish("done");
  await expect(running).resolves.toBe("done");
  expect(log.isBusy()).toBe(false);
});
