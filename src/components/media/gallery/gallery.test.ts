/*
 * Checks the gallery's text helpers and the loading rules of MediaPages without drawing anything.
 * For the loading tests, fetch is replaced by one that notes each request and holds its reply back
 * until the test hands it over, so the order of overlapping calls is fixed.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { toasts } from "@/platform/toast";
import { forgetSharedReads } from "@/server/http";
import { MediaPages } from "./MediaPages";
import { formatFileSize, formatMediaDuration, groupByMonth } from "./texts";

it("writes sizes and durations", () => {
  // One byte below a megabyte still counts in kilobytes and rounds up to 1024; 1,572,864 is one
  // and a half times 1,048,576.
  expect([0, null, 500, 1_048_575, 1_572_864].map(formatFileSize)).toEqual([
    "",
    "",
    "1 КБ",
    "1024 КБ",
    "1.5 МБ",
  ]);
  // Zero is a known duration and is written, unlike undefined. Fractions are cut off: 65.9 gives
  // 1:05, not 1:06.
  expect([undefined, 0, 65.9].map(formatMediaDuration)).toEqual(["", "0:00", "1:05"]);
});

describe("in Moscow", () => {
  beforeEach(() => vi.stubEnv("TZ", "Europe/Moscow"));
  afterEach(() => vi.unstubAllEnvs());

  it("puts a photo of the last evening by the server's clock into the next month", () => {
    // Moscow is three hours ahead of UTC, so 21:30 on 31 March is already 00:30 on 1 April there,
    // while 20:30 is 23:30 and stays in March.
    const rows = ["2026-04-02T10:00:00Z", "2026-03-31T21:30:00Z", "2026-03-31T20:30:00Z"];
    const groups = groupByMonth(rows.map((created_at) => ({ created_at })));
    expect(groups.map(({ title, items }) => [title, items.length])).toEqual([
      ["Апрель 2026", 2],
      ["Март 2026", 1],
    ]);
  });
});

describe("loading", () => {
  let asked: string[];
  let answers: Array<(reply: Response) => void>;

  beforeEach(() => {
    // Only performance.now() is faked, the clock that loadMore measures its pause by. Real timers
    // must go on, as vi.waitFor polls with them.
    vi.useFakeTimers({ toFake: ["performance"] });
    forgetSharedReads();
    toasts.set([]);
    asked = [];
    answers = [];
    vi.stubGlobal("fetch", (url: string) => {
      const { type, before = "" } = Object.fromEntries(new URL(url).searchParams);
      // Reads "photo" for a first page and "photo 2" for the page before "2".
      asked.push(`${type} ${before}`.trim());
      return new Promise<Response>((resolve) => answers.push(resolve));
    });
  });
  afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  });

  // Hands over the oldest waiting reply. It then waits until loading has ended or another request
  // is already waiting, since a tab chosen meanwhile sets isLoading again straight away.
  async function answer(pages: MediaPages, reply: Response): Promise<void> {
    answers.shift()?.(reply);
    await vi.waitFor(() => expect(pages.state.get().isLoading && answers.length === 0).toBe(false));
  }
  // The id doubles as created_at, which makes the "before" of the next request easy to read.
  const page = (ids: string[], has_more: boolean) =>
    Response.json({ results: ids.map((id) => ({ id, created_at: id })), counts: { photo: 3 }, has_more });
  const idsOf = (pages: MediaPages) => pages.state.get().pages.photo?.rows.map(({ id }) => id);

  it("asks one thing at a time, and for a tab chosen meanwhile right after", async () => {
    const pages = new MediaPages("chat");
    pages.show("photo");
    // Not sent while "photo" is loading, but remembered as the wanted tab.
    pages.show("file");
    expect(asked).toEqual(["photo"]);
    await answer(pages, page(["3", "2"], true));
    expect(asked).toEqual(["photo", "file"]);
    await answer(pages, page([], false));
    // The page is there, so show asks nothing. The first loadMore sends "photo 2", and the second
    // is dropped because that request is still running.
    pages.show("photo");
    pages.loadMore("photo");
    pages.loadMore("photo");
    expect(asked).toEqual(["photo", "file", "photo 2"]);
    await answer(pages, page(["1"], false));
    // The last reply had no more to give, so the number of requests stays at 3.
    pages.loadMore("photo");
    expect([idsOf(pages), asked.length]).toEqual([["3", "2", "1"], 3]);
  });

  it("says once that a page couldn't be had, and tries again after a pause", async () => {
    const pages = new MediaPages("chat");
    pages.show("photo");
    await answer(pages, page(["3"], true));
    pages.loadMore("photo");
    await answer(pages, Response.json({}, { status: 400 }));
    // The faked clock stands still, so all five calls fall within the pause: no new request, the
    // loaded row stays, and there is one toast.
    for (let scroll = 0; scroll < 5; scroll++) pages.loadMore("photo");
    expect([asked.length, idsOf(pages), toasts.get().length]).toEqual([2, ["3"], 1]);
    // Goes past the pause of 3000 ms.
    vi.advanceTimersByTime(4000);
    pages.loadMore("photo");
    expect(asked.length).toBe(3);
  });
});
