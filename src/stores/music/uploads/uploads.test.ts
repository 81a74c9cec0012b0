/*
 * Drives the upload queue end to end with a faked page, network and phone plugin, and checks the
 * order, the retries and the final state of the files. A test that needs the queue sets up a Page,
 * calls open() to load fresh modules around the stubs, and then acts through page.queue, page
 * events or the plugin's listeners. The queue starts uploads without handing back a promise, so
 * tests move the fake clock with pass() before they look at items(), sent or uploaded. The
 * statuses list is used up one entry per attempt.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { NativeUploadRecord } from "@/platform/host";
import { isMusicFile } from "./rules";

type Queue = typeof import(".");

/** A page whose network gives these statuses one after another, 0 being none. */
class Page {
  readonly sent: string[] = [];
  readonly uploaded: string[] = [];
  statuses: number[] = [];
  onLine = true;
  readonly window = new EventTarget();
  readonly document = Object.assign(new EventTarget(), {
    visibilityState: "visible",
    documentElement: { lang: "" },
    getElementById: () => null,
  });
  queue!: Queue;

  /**
   * The globals must be stubbed before the queue is imported: its index module adds its window and
   * document listeners, and looks for the phone plugin, while it loads. Resetting the modules
   * first gives an empty queue and no leftover timers or file maps.
   */
  async open(plugin?: object): Promise<void> {
    vi.resetModules();
    vi.stubGlobal("window", this.window);
    vi.stubGlobal("document", this.document);
    const { onLine } = this;
    // The flag is copied here, so changing page.onLine after open() has no effect; setOnLine()
    // writes to this stub instead.
    vi.stubGlobal("navigator", { onLine });
    // without a token to renew the session: phones are given a fresh one, and the network would be asked for it
    const getItem = (key: string) => (key === "refresh_token" ? null : "token");
    vi.stubGlobal("localStorage", { getItem, setItem() {}, removeItem() {} });
    vi.stubGlobal("CapacitorCustomPlatform", plugin && { name: "android", plugins: { MusicUpload: plugin } });
    const { api, ApiError } = await import("@/server/api");
    // Keeps only the first character of the client id, because the rest is time and chance: "1.mp3
    // t" means an id was sent. An empty statuses list counts as 200, so a test lists just the
    // leading answers it cares about.
    vi.spyOn(api, "uploadTrack").mockImplementation(async (file, _, options) => {
      this.sent.push(`${file.name} ${options?.clientId?.[0]}`);
      options?.onProgress?.(40);
      const status = this.statuses.shift() ?? 200;
      if (status !== 200) throw Object.assign(new ApiError(status ? `Отказ ${status}` : ""), { status });
      return {};
    });
    const events = await import("@/platform/events");
    events.on("velk:track-uploaded", ({ playlistId }) => this.uploaded.push(playlistId));
    this.queue = await import(".");
  }
  setOnLine(onLine: boolean) {
    (navigator as { onLine: boolean }).onLine = onLine;
    if (onLine) this.window.dispatchEvent(new Event("online"));
  }
  /**
   * Imported here and not at the top: after resetModules a static import would hold another store
   * than the one the opened queue fills. A missing error is left out, which gives "1.mp3 done 1".
   */
  async items() {
    const { trackUploadQueue } = await import("./items");
    return trackUploadQueue
      .get()
      .items.map(({ name, status, attempts, error }) =>
        [name, status, attempts, error].filter((part) => part !== undefined).join(" "),
      );
  }
}

let page: Page;
beforeEach(() => {
  vi.useFakeTimers();
  page = new Page();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const file = (name: string, type = "") => new File(["x"], name, { type });
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

it.each([
  ["A.MP3", "", true],
  ["voice", "audio/webm", true],
  ["cover.jpg", "image/jpeg", false],
  ["mp3.txt", "text/plain", false],
])("knows music: %s %s", (name, type, isMusic) => expect(isMusicFile({ name, type })).toBe(isMusic));

// The 413 settles the second file after one attempt, so the same run moves on to the third. Its
// File is kept after the failure, which is what lets the retry send it again.
it("sends one file after another, and gives up where asking again can't help", async () => {
  await page.open();
  page.statuses = [200, 413];
  expect(
    page.queue.enqueueTrackFiles([file("1.mp3"), file("a.txt"), file("2.mp3"), file("3.mp3")], "p"),
  ).toBe(3);
  await pass(0);
  expect(page.sent).toEqual(["1.mp3 t", "2.mp3 t", "3.mp3 t"]);
  expect(await page.items()).toEqual(["1.mp3 done 1", "2.mp3 error 1 Отказ 413", "3.mp3 done 1"]);
  expect(page.uploaded).toEqual(["p", "p"]);

  page.queue.retryFailedUploads();
  await pass(0);
  // "done 1" and not "done 2" for the second file: a retry by hand sets its attempts back to 0
  // first.
  expect(await page.items()).toEqual(["1.mp3 done 1", "2.mp3 done 1", "3.mp3 done 1"]);
  page.queue.clearFinishedUploads();
  expect(await page.items()).toEqual([]);
});

it("waits longer after each failure, and holds updates off meanwhile", async () => {
  await page.open();
  const { isBusy } = await import("@/platform/log");
  page.statuses = Array(8).fill(503);
  page.queue.enqueueTrackFiles([file("1.mp3")], "p");
  const waits: number[] = [];
  // Looks once per fake second and notes when a new attempt was seen. The eight attempts start at
  // 0, 2, 6, 14, 30, 62, 122 and 182 seconds, well inside the limit of 300.
  for (let seconds = 0; seconds < 300 && waits.length < 8; seconds++) {
    if (page.sent.length > waits.length) waits.push(seconds);
    expect(isBusy("upload")).toBe(page.sent.length < 8);
    await pass(1000);
  }
  // Turns the moments into gaps. Doubling from 2 seconds would give 64 for the sixth wait, but it
  // is cut to 60.
  expect(waits.map((at, i) => at - (waits[i - 1] ?? 0))).toEqual([0, 2, 4, 8, 16, 32, 60, 60]);
  expect(await page.items()).toEqual(["1.mp3 error 8 Отказ 503"]);
  expect(isBusy("upload")).toBe(false);
});

it("uses up no attempt without a network, and goes on at once when it is back", async () => {
  await page.open();
  page.statuses = [0];
  page.queue.enqueueTrackFiles([file("1.mp3")], "p");
  await pass(0);
  page.setOnLine(false);
  // The retry timer fires in this time, finds no network and sets no new timer, so the count stays
  // at 1. Showing the page again doesn't begin an attempt either; the online event does.
  await pass(600_000);
  page.document.dispatchEvent(new Event("visibilitychange"));
  expect(await page.items()).toEqual(["1.mp3 queued 1"]);
  page.setOnLine(true);
  await pass(0);
  expect(await page.items()).toEqual(["1.mp3 done 2"]);
});

it("lets a phone upload by itself, and takes up its jobs of earlier runs", async () => {
  const listeners: Record<string, (job: Partial<NativeUploadRecord>) => void> = {};
  const jobs: string[] = [];
  const forgotten: string[] = [];
  let picked: Array<{ path: string; name: string }> = [];
  await page.open({
    addListener: async (event: string, listener: () => void) => void (listeners[event] = listener),
    pick: async () => {
      listeners.picking?.({});
      return { files: picked };
    },
    upload: async ({ id, path, meta }: Record<string, string>) => {
      jobs.push(id!);
      expect(JSON.parse(meta!).path).toBe(path);
    },
    // Listed newest first on purpose: restoring sorts by id, so t1 comes before t2. The broken
    // meta leaves t2 without path and playlist, yet it must still show up.
    list: async () => ({
      items: [
        { id: "t2", name: "b.mp3", status: "failed", meta: "{broken" },
        { id: "t1", name: "a.mp3", status: "done", meta: '{"playlistId":"p","path":"/a"}' },
      ],
    }),
    forget: async ({ ids }: { ids: string[] }) => void forgotten.push(...ids),
  });
  await pass(0);
  expect(await page.items()).toEqual(["a.mp3 done 1", "b.mp3 queued 1"]);
  expect([page.uploaded, forgotten.splice(0)]).toEqual([["p"], ["t1"]]);
  // The restored job counts as one attempt, so its retry is due after 2000 ms. It then ends in an
  // error before the attempt count goes up, hence "error 1".
  await pass(2000); // nobody knows any more where the second one lies
  expect(await page.items()).toEqual(["a.mp3 done 1", "b.mp3 error 1 Не удалось загрузить"]);
  page.queue.clearFinishedUploads();

  // The picker announced itself but found no music, which gives 0; without the "picking" event the
  // result would be null.
  expect(await page.queue.pickAndUploadNative("p", false)).toBe(0);
  picked = [{ path: "/c", name: "c.mp3" }];
  expect(await page.queue.pickAndUploadNative("p", false)).toBe(1);
  const [id] = jobs;
  listeners.progress?.({ id, progress: 30 });
  expect(await page.items()).toEqual(["c.mp3 uploading 1"]);
  listeners.failed?.({ id, http: 401 }); // the next attempt takes a new token
  // Starts the waiting retry at once instead of after its 2 seconds.
  page.window.dispatchEvent(new Event("online"));
  await vi.waitFor(() => expect(jobs).toEqual([id, id]));
  listeners.done?.({ id });
  // A failure that arrives after "done" must change nothing, or a finished track would be sent
  // again.
  listeners.failed?.({ id, http: 500 });
  expect(await page.items()).toEqual(["c.mp3 done 2"]);
  expect(page.uploaded).toEqual(["p", "p"]);
});
