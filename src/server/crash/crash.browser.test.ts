/*
 * Plays the end of an earlier run by writing its records into localStorage, lets the crash guard
 * look back, and checks whether the report dialog comes up and what it sends. The stubbed fetch
 * collects accepted forms in `reports`, or answers with `refusal` while that is set; both are
 * reset with the storage before a test. The dialog lives in the real document and its module
 * remembers that it is open, so a leftover is closed after a test. Other tests cover the guard's
 * own records, the hotkey, closing the dialog and the wording of the phone host's records.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { clearCrashBusy, setCrashBusy } from "@/platform/last-run";
import { installBugReportHotkey, openBugReportDialog } from ".";
import { lookBack, startCrashGuard } from "./guard";
import { formatWebDiagItem } from "./web-diag";

const DAY_MS = 86_400_000;
/** The first request fetches code that a busy machine serves slowly. */
const PATIENCE_MS = 10_000;
const dialog = () => document.querySelector<HTMLDialogElement>("dialog.bug-report");
const field = () => dialog()!.querySelector("textarea")!;
/**
 * The first button is the cancelling one, since the dialog puts it before the sending one. Without
 * a dialog nothing happens.
 */
const close = () => dialog()?.querySelector("button")?.click();

/** What the server got. */
let reports: FormData[];
let refusal: string | null;

beforeEach(() => {
  localStorage.clear();
  reports = [];
  refusal = null;
  // `refusal` is read at each request, so a test can change the server's mind while the dialog
  // stays open.
  vi.stubGlobal("fetch", async (_url: string, request: RequestInit) => {
    if (refusal) return Response.json({ error: refusal }, { status: 400 });
    reports.push(request.body as FormData);
    return Response.json({ id: "1" });
  });
});
afterEach(() => {
  close();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * `beat` is laid over one that is a minute old, on screen and without `ok`, so `{}` alone counts
 * as a death. Null writes no beat at all, and an undefined `log` takes the default text.
 */
function leaveBehind(beat: object | null, busy?: object, log = "the dead run's log") {
  const beatAt = { t: Date.now() - 60_000, v: "1.2-34", on: true };
  if (beat) localStorage.setItem("velk:beat", JSON.stringify({ ...beatAt, ...beat }));
  if (busy) localStorage.setItem("velk:busy", JSON.stringify(busy));
  localStorage.setItem("velk:crashlog", log);
}

/** Starts, and lets the time pass after which an offer comes. */
async function start() {
  // Promises and the clock stay real: the lock query has to be answered while the timers are
  // driven by hand.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  let isDone = false;
  void lookBack().then(() => {
    isDone = true;
  });
  // The guard sets its timer only after awaiting the locks, so one big jump could come too early.
  // Small steps reach it whenever it is set: five of them pass the offer's 2500 ms.
  while (!isDone) {
    await navigator.locks.query(); // the guard asks the same, and is answered first
    vi.advanceTimersByTime(500);
  }
  vi.useRealTimers();
}

it("offers the log of a run that died under the user's eyes", async () => {
  leaveBehind({}, { what: "сжатие видео", t: 1 });
  await start();
  expect(dialog()?.textContent).toContain("Похоже, в прошлый раз OVK упал");
  expect(localStorage.getItem("velk:busy")).toBeNull();

  await userEvent.type(field(), " Смотрел видео ");
  await userEvent.keyboard("{Control>}{Enter}{/Control}");
  await vi.waitFor(() => expect(reports).toHaveLength(1), PATIENCE_MS);
  const [report] = reports as [FormData];
  expect([...report.keys()]).toEqual(["description", "log", "meta"]);
  // The typed text is trimmed, then come an empty line and the guard's note, which replaces the
  // hotkey's default one.
  expect(report.get("description")).toBe(
    "Смотрел видео\n\nАвтоотчёт о падении: прошлый запуск оборвался, пока приложение было на экране\nВ момент падения: сжатие видео",
  );
  expect(report.get("log")).toBe("the dead run's log");
  // `hotkey` is true for a crash as well: the dialog's reports start with it, and the crash facts
  // are laid over them.
  expect(JSON.parse(String(report.get("meta")))).toMatchObject({
    platform: "web",
    hotkey: true,
    crash: true,
    crash_version: "1.2-34",
    crash_busy: "сжатие видео",
  });
  await vi.waitFor(() => expect(dialog()).toBeNull(), PATIENCE_MS);
});

// Each row breaks one condition of a death. The age is reckoned when the table is built, so it has
// reached three days by the time of the test, and the guard accepts only less.
it.each([
  ["that ended well", { ok: true }],
  ["in the background", { on: false }],
  ["of long ago", { t: Date.now() - 3 * DAY_MS }],
  ["without a log", {}, ""],
  ["before which there was none", null],
])("says nothing of a run %s", async (_what, beat, log?: string) => {
  leaveBehind(beat, undefined, log);
  await start();
  expect(dialog()).toBeNull();
});

it("takes another tab for alive, and leaves its work marked", async () => {
  let end = () => {};
  // Goes on once the lock is granted. The lock is then held until `end` resolves the promise that
  // the callback returned.
  await new Promise<void>((held) => {
    void navigator.locks.request("velk-page:neighbour", () => {
      held();
      return new Promise<void>((resolve) => {
        end = resolve;
      });
    });
  });
  leaveBehind({ page: "neighbour" }, { what: "сжатие видео", t: 1, page: "neighbour" });
  await start();
  expect(dialog()).toBeNull();
  expect(localStorage.getItem("velk:busy")).toContain("сжатие видео");
  end();
  // Releasing a lock takes a moment; starting before that would still find the neighbour alive.
  await vi.waitFor(async () =>
    expect((await navigator.locks.query()).held?.some(({ name }) => name?.endsWith("neighbour"))).toBe(false),
  );
  // The same beat now counts as a death: looking back doesn't remove it, and the page that it
  // names is gone.
  await start();
  expect(dialog()).not.toBeNull();
});

it("leaves signs of life, and a clean exit", async () => {
  const beat = () => JSON.parse(localStorage.getItem("velk:beat")!);
  startCrashGuard();
  expect(beat()).toMatchObject({ on: true });
  expect(beat().ok).toBeUndefined();
  setCrashBusy("чтение файлов");
  expect(JSON.parse(localStorage.getItem("velk:busy")!)).toMatchObject({ what: "чтение файлов" });
  clearCrashBusy();
  expect(localStorage.getItem("velk:busy")).toBeNull();
  window.dispatchEvent(new Event("pagehide"));
  expect(beat().ok).toBe(true);
});

it("takes a desktop shell's hidden window for no window that somebody looks at", () => {
  vi.stubGlobal("desktopBridge", {});
  const focus = vi.spyOn(document, "hasFocus").mockReturnValue(false);
  // The guard starts once per page, so after the test above this call returns at once, and the
  // listener left from there writes the beat on the event below.
  startCrashGuard();
  document.dispatchEvent(new Event("visibilitychange"));
  expect(JSON.parse(localStorage.getItem("velk:beat")!)).toMatchObject({ on: false });
  focus.mockRestore();
});

it("opens one dialog by its keys, in any layout", async () => {
  installBugReportHotkey();
  const press = (init: KeyboardEventInit) => {
    // Without `cancelable` the event could never report `defaultPrevented`, which tells here
    // whether the hotkey took the key.
    const event = new KeyboardEvent("keydown", { code: "KeyB", shiftKey: true, cancelable: true, ...init });
    window.dispatchEvent(event);
    return event.defaultPrevented;
  };
  expect(press({ key: "И" })).toBe(false);
  // A held key is still kept from the browser, but opens nothing.
  expect(press({ key: "И", ctrlKey: true, repeat: true })).toBe(true);
  expect(dialog()).toBeNull();
  press({ key: "И", ctrlKey: true });
  press({ key: "И", metaKey: true });
  expect(document.querySelectorAll("dialog.bug-report")).toHaveLength(1);
  await userEvent.keyboard("{Escape}");
  expect(dialog()).toBeNull();
  window.__velkReport?.();
  expect(dialog()).not.toBeNull();
});

it("keeps what was written when the server refuses, whatever the refusal says", async () => {
  // The tags must turn up in the text as they are, which shows that the refusal isn't read as
  // markup.
  refusal = "<b>Слишком большой журнал</b>";
  openBugReportDialog({ log: "" });
  await userEvent.type(field(), "Не звонит");
  await userEvent.click(dialog()!.querySelector(".bug-report-send")!);
  await vi.waitFor(() => expect(dialog()?.textContent).toContain(refusal), PATIENCE_MS);
  expect(field().value).toBe("Не звонит");
  refusal = null;
  await userEvent.click(dialog()!.querySelector(".bug-report-send")!);
  await vi.waitFor(() => expect(reports).toHaveLength(1), PATIENCE_MS);
  // An empty log counts as given; only a missing one is replaced by the current log.
  expect(reports[0]!.get("log")).toBe("");
  expect(reports[0]!.get("description")).toBe("Не звонит\n\nОтправлено хоткеем (Ctrl/⌘+Shift+B)");
});

it("closes on a press outside, not on text selected beyond its edge", () => {
  openBugReportDialog();
  // The click lands on the dialog itself both times, as it does when a press is let go outside.
  // Only the place of the press differs, and that decides.
  const letGoOutsideAfter = (pressed: Element) => {
    pressed.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true }));
    dialog()!.dispatchEvent(new MouseEvent("click", { bubbles: true }));
  };
  letGoOutsideAfter(field());
  expect(dialog()).not.toBeNull();
  letGoOutsideAfter(dialog()!);
  expect(dialog()).toBeNull();
});

const AT = Date.UTC(2027, 0, 1, 12);
// "nominal" heat is left out, and a missing `didCrash` gives "пропал". The free memory is the
// system's with "renderGone" and the app's with "killed".
it.each([
  [
    { kind: "renderGone", didCrash: false, state: "background", availMB: 312, lowMemory: true },
    "убит системой (в фоне; свободно в системе 312 МБ; система: мало памяти)",
  ],
  [{ kind: "renderGone", didCrash: true }, "упал"],
  [{ kind: "renderGone", thermal: "nominal", path: "/chat" }, "пропал (/chat)"],
  [
    { kind: "killed", state: "active", availMB: 5, memWarnings: 3, lastWarningAgoS: 2, thermal: "serious" },
    "убит системой (на экране; приложению свободно 5 МБ; предупреждений о памяти за минуту: 3, последнее за 2 с; нагрев serious)",
  ],
])("describes %j", (item, text) => {
  // Formatted in the machine's own time zone, as the code does, so the test holds in any zone.
  const time = new Date(AT).toLocaleTimeString("ru-RU");
  expect(formatWebDiagItem({ t: AT, ...item })).toBe(`${time} процесс WebView ${text}`);
});
