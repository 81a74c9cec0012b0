/*
 * Drives queued chunk uploads through a freshly loaded transport, against a fake network and a
 * clock that the tests turn by hand. In load(), a GET is answered by poll, and what is neither a
 * GET nor a token refresh is recorded as a Chunk and answered by the test's handler or a default.
 * The tests then compare the recorded indices, the progress values and the result. Pauses pass
 * only when the clock is turned, so a test that never turns it also shows that a retry came
 * without a pause.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import {
  type Answer,
  fakeStorage,
  loadTransport,
  makeToken,
  Network,
  type SentRequest,
} from "../testing/network";

const MIB = 1024 * 1024;
const FILE = { file_url: "s3://a/film.mp4" };

beforeEach(() => {
  vi.useFakeTimers();
  // The access token's 1800 s outlast the longest wait below, 370 s, so it doesn't run out in the
  // middle of a test.
  fakeStorage({ access_token: makeToken(1800), refresh_token: "refresh" });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

interface Chunk {
  id: string;
  index: number;
  isLast: boolean;
  /** How often this index came, from 1. */
  count: number;
  form: FormData;
}

/** A server whose answers to chunks and polls a test may replace. */
async function load({
  chunk = () => undefined,
  poll = () => ({ json: FILE }),
}: {
  /**
   * Undefined leaves the chunk to the default answer: FILE for the last one, an empty object for
   * the others.
   */
  chunk?: (chunk: Chunk) => Answer | undefined;
  poll?: (count: number) => Answer;
} = {}) {
  const chunks: Chunk[] = [];
  const network = new Network((request) => {
    // Has to be caught first: further down, everything but a GET is read as the form of a chunk.
    if (request.path === "/api/token/refresh/") return { json: { access: makeToken(1800, "new") } };
    if (request.method === "GET") return poll(request.count);
    const form = request.body as FormData;
    const index = Number(form.get("index"));
    // The count goes by index alone, not by upload: chunk 0 of a second file has count 2, so a
    // test can refuse just the first file.
    const sent: Chunk = {
      id: String(form.get("upload_id")),
      index,
      isLast: index === Number(form.get("total")) - 1,
      count: chunks.filter((one) => one.index === index).length + 1,
      form,
    };
    // Recorded before it is answered, so chunks that are cut off or meet silence are in the list
    // too.
    chunks.push(sent);
    return chunk(sent) ?? { json: sent.isLast ? FILE : {} };
  });
  const http = await loadTransport();
  const progress: number[] = [];
  const upload = (file = makeFile(10), fields: Record<string, string> = {}, signal?: AbortSignal) => {
    const result = http.queueChunkedUpload(file, fields, (percent) => progress.push(percent), signal);
    // A rejection that comes while the test turns the clock would otherwise count as unhandled,
    // and vitest would fail the run. The caller still gets the promise that rejects.
    result.catch(() => {}); // looked at later, after turns of the clock
    return result;
  };
  return { ...http, network, chunks, progress, upload, indices: () => chunks.map(({ index }) => index) };
}

const makeFile = (mib: number) => new File([new Uint8Array(mib * MIB)], "film.mp4");

/** A page that can leave the screen and come back; the loaded modules watch it from now on. */
async function fakePage() {
  const page = Object.assign(new EventTarget(), { visibilityState: "visible" });
  vi.stubGlobal("navigator", {});
  vi.stubGlobal("document", page);
  // Imported here and not at the top because load() resets the modules: call fakePage() after
  // load(), or another copy of the module would watch the page.
  (await import("./kicks")).watchReturns();
  const turn = (state: string) => {
    page.visibilityState = state;
    page.dispatchEvent(new Event("visibilitychange"));
  };
  return {
    async hideFor(ms: number) {
      turn("hidden");
      await vi.advanceTimersByTimeAsync(ms);
      turn("visible");
      await vi.advanceTimersByTimeAsync(0);
    },
  };
}

test("a file of 10 MiB goes up in three chunks, the last with its name and the fields", async () => {
  const { upload, chunks, progress } = await load();
  expect(await upload(makeFile(10), { compress: "video" })).toEqual(FILE);
  expect(chunks.map(({ form }) => (form.get("chunk") as File).size / MIB)).toEqual([4, 4, 2]);
  expect(chunks.map(({ form }) => [form.get("file_name"), form.get("compress")])).toEqual([
    [null, null],
    [null, null],
    ["film.mp4", "video"],
  ]);
  expect(new Set(chunks.map(({ id }) => id)).size).toBe(1);
  expect(chunks[0]!.id).toMatch(/^[0-9a-f]{32}$/);
  // One chunk of three is 33, two are 67. After the last it is 99, since 100 comes only with the
  // finished file.
  expect(progress).toEqual([0, 33, 67, 99, 100]);
});

describe("a chunk", () => {
  // The message counts chunks from 1, so index 1 is "2 из 3". Chunk 2 is never sent.
  test.each([400, 404, 413])("refused with %i ends the upload at once", async (status) => {
    const { upload, indices } = await load({ chunk: ({ index }) => (index === 1 ? { status } : undefined) });
    await expect(upload()).rejects.toMatchObject({
      fatal: true,
      message: `Кусок 2 из 3: ошибка ${status}`,
    });
    expect(indices()).toEqual([0, 1]);
  });

  test.each<Answer>([{ status: 500 }, { status: 429 }, { status: 408 }, "cut"])(
    "that fails with %j is tried seven times",
    async (answer) => {
      const { upload, indices } = await load({ chunk: () => answer });
      const result = upload();
      // The six pauses between seven tries add up to 21.5 s: one millisecond earlier the seventh
      // hasn't gone out.
      await vi.advanceTimersByTimeAsync(21_499);
      expect(indices()).toHaveLength(6);
      await vi.advanceTimersByTimeAsync(1);
      await expect(result).rejects.toThrow(answer === "cut" ? "Сеть оборвала загрузку" : "Кусок 1 из 3");
      expect(indices()).toHaveLength(7);
    },
  );

  test.each([
    { death: "cut", ms: 500, triesThere: 1 },
    { death: "silence", ms: 60_000 + 3000, triesThere: 2 },
  ] as const)("leaves an origin that has died: $death", async ({ death, ms, triesThere }) => {
    const { upload, network } = await load();
    // Kept before the handler is replaced, or living() would end up calling itself.
    const answer = network.answer;
    const living = (request: SentRequest) => (request.path === "/health" ? {} : answer(request));
    // The death covers every path of cdn1, its /health too, so a probe finds it as dead as the
    // upload does.
    network.answer = (request) => (request.origin.includes("cdn1") ? death : living(request));
    const result = upload(makeFile(8));
    await vi.advanceTimersByTimeAsync(ms);
    expect(await result).toEqual(FILE);
    // 8 MiB make two chunks. After a cut, chunk 0 goes to cdn1 once and then to cdn2, where chunk
    // 1 follows; in silence cdn1 gets chunk 0 twice before the change.
    const hosts = [...Array(triesThere).fill("cdn1"), "cdn2", "cdn2"];
    expect(network.log()).toEqual(hosts.map((host) => `POST ${host} /api/upload/chunk/`));
  });

  test("without an answer for a minute is sent again", async () => {
    const { upload, indices } = await load({
      chunk: ({ index, count }) => (index === 1 && count === 1 ? "silence" : undefined),
    });
    const result = upload();
    // The minute only gives up the silent try; the new one follows after a pause of 500 ms.
    await vi.advanceTimersByTimeAsync(60_000);
    expect(indices()).toEqual([0, 1]);
    await vi.advanceTimersByTimeAsync(500);
    expect(await result).toEqual(FILE);
    expect(indices()).toEqual([0, 1, 1, 2]);
  });

  test("that hangs is sent again when the client comes back after more than 3 s", async () => {
    const { upload, indices } = await load({
      chunk: ({ index, count }) => (index === 1 && count === 1 ? "silence" : undefined),
    });
    const page = await fakePage();
    const result = upload();
    // Chunk 1 must already hang before the page hides. Both absences together take about 6 s, far
    // less than the minute after which it would be sent again anyway.
    await vi.advanceTimersByTimeAsync(100);
    await page.hideFor(3000);
    expect(indices()).toEqual([0, 1]);
    await page.hideFor(3001);
    expect(await result).toEqual(FILE);
  });

  test("takes the token that is good now, and a renewed one after a refusal", async () => {
    const { upload, network } = await load({
      chunk: ({ index, count }) => {
        if (index === 1 && count === 1) return { status: 401, json: { detail: "expired" } };
        return undefined;
      },
    });
    expect(await upload()).toEqual(FILE);
    const tokens = network.requests
      .filter(({ path }) => path.includes("chunk"))
      .map(({ headers }) => headers.get("Authorization"));
    // Four requests for three chunks: 0 and the refused 1 carry the old token, the repeated 1 and
    // 2 the renewed one. The name "new" in its payload makes the two tokens differ even within the
    // same second.
    expect(tokens).toHaveLength(4);
    expect(new Set(tokens.slice(0, 2)).size).toBe(1);
    expect(new Set(tokens.slice(2)).size).toBe(1);
    expect(tokens[2]).not.toBe(tokens[1]);
  });

  test("refused twice for its token ends the upload", async () => {
    const { upload, indices } = await load({ chunk: () => ({ status: 401 }) });
    await expect(upload()).rejects.toMatchObject({ fatal: true });
    expect(indices()).toEqual([0, 0]);
  });
});

describe("chunks that the server misses", () => {
  test("are sent again from the first one on", async () => {
    const { upload, indices } = await load({
      // Of this list only 2 and 1 are usable: "0" is a string and -1 is no index. The upload goes
      // back to the lowest, 1, and sends 1 and 2 again without a pause.
      chunk: ({ isLast, count }) =>
        isLast && count === 1 ? { status: 409, json: { missing: [2, 1, "0", -1] } } : undefined,
    });
    expect(await upload()).toEqual(FILE);
    expect(indices()).toEqual([0, 1, 2, 1, 2]);
  });

  test("for ever end the upload after seven rounds", async () => {
    const { upload, indices } = await load({
      chunk: ({ isLast }) => (isLast ? { status: 409, json: { missing: [1] } } : undefined),
    });
    await expect(upload()).rejects.toThrow("Кусок 3 из 3: ошибка 409");
    // The first pass and seven more rounds make eight times 1 and 2, after a single 0.
    expect(indices()).toEqual([0, ...Array(8).fill([1, 2]).flat()]);
  });

  test("without saying which are an ordinary failure", async () => {
    const { upload, indices } = await load({
      // The list names just chunk 2, the very one being answered, so it says nothing new. The
      // chunk is tried again after the usual 500 ms, not in a round at once.
      chunk: ({ isLast, count }) =>
        isLast && count === 1 ? { status: 409, json: { missing: [2] } } : undefined,
    });
    const result = upload();
    await vi.advanceTimersByTimeAsync(500);
    expect(await result).toEqual(FILE);
    expect(indices()).toEqual([0, 1, 2, 2]);
  });
});

test("a failed upload goes on where it stopped, unless its fields differ", async () => {
  let isBroken = true;
  const { upload, chunks, progress, indices } = await load({
    chunk: ({ index }) => (isBroken && index === 1 ? { status: 400 } : undefined),
  });
  const file = makeFile(10);
  await expect(upload(file)).rejects.toThrow();
  await expect(upload(file, { compress: "video" })).rejects.toThrow();
  isBroken = false;
  // Emptied in place, since the callbacks of upload() push into this same array.
  progress.length = 0;
  expect(await upload(file, { compress: "video" })).toEqual(FILE);
  // Three uploads of two chunks each: the first stops at 1, the second has other fields and starts
  // from 0 under a new id, and the third matches the second, so it goes on at 1 with that id.
  expect(indices()).toEqual([0, 1, 0, 1, 1, 2]);
  expect(progress).toEqual([33, 67, 99, 100]);
  const ids = chunks.map(({ id }) => id);
  expect(ids[2]).not.toBe(ids[0]);
  expect(ids[5]).toBe(ids[2]);
});

test("a success that names no file is none", async () => {
  const { upload, indices } = await load({
    // Status 200 with a page instead of JSON, as a hotel's login page would give: without a
    // file_url the last chunk counts as failed and is sent again.
    chunk: ({ isLast, count }) => (isLast && count === 1 ? { text: "<html>hotel</html>" } : undefined),
  });
  const result = upload();
  await vi.advanceTimersByTimeAsync(500);
  expect(await result).toEqual(FILE);
  expect(indices()).toEqual([0, 1, 2, 2]);
});

describe("a file that the server works on", () => {
  const processing = { chunk: ({ isLast }: Chunk) => (isLast ? { json: { processing: true } } : undefined) };

  test("is waited for through a passing trouble", async () => {
    const answers: Answer[] = [{ status: 202 }, { status: 502 }, "cut", { status: 429 }, { json: FILE }];
    const { upload, progress } = await load({ ...processing, poll: (count) => answers[count - 1]! });
    const result = upload();
    await vi.advanceTimersByTimeAsync(20_000);
    expect(await result).toEqual(FILE);
    // Here -2 comes between 99 and 100, once the chunks are up and the server is still working;
    // the troubles during polling add no further values.
    expect(progress).toEqual([0, 33, 67, 99, -2, 100]);
  });

  test.each<[Answer, string]>([
    [{ status: 422, json: { error: "Это не видео" } }, "Это не видео"],
    [{ status: 500 }, "Обработка не удалась (500)"],
    [{ status: 202 }, "Сервер слишком долго обрабатывает файл"],
  ])("and answers %j fails: %s", async (answer, message) => {
    const { upload } = await load({ ...processing, poll: () => answer });
    const result = upload();
    // Long enough for the slowest case, a server that answers 202 for ever; the other two have
    // failed well before.
    await vi.advanceTimersByTimeAsync(370_000);
    await expect(result).rejects.toThrow(message);
  });

  test("can be cancelled, and its progress says so", async () => {
    const { upload, progress } = await load({ ...processing, poll: () => ({ status: 202 }) });
    const cancel = new AbortController();
    const result = upload(makeFile(10), {}, cancel.signal);
    await vi.advanceTimersByTimeAsync(5000);
    cancel.abort();
    await expect(result).rejects.toMatchObject({ message: "Загрузка отменена", cancelled: true });
    expect(progress.at(-1)).toBe(-2);
  });
});

test("the next large file goes up while the server works on the one before, also the same file again", async () => {
  let isWorking = true;
  const { upload, chunks } = await load({
    chunk: ({ isLast }) => (isLast ? { json: { processing: true } } : undefined),
    poll: () => (isWorking ? { status: 202 } : { json: FILE }),
  });
  const file = makeFile(10);
  const results = Promise.all([upload(file), upload(file)]);
  await vi.advanceTimersByTimeAsync(1000);
  // The second upload starts from 0 under its own id although the file is the same: an upload that
  // is being worked on isn't taken up again.
  expect(chunks.map(({ index }) => index)).toEqual([0, 1, 2, 0, 1, 2]);
  expect(new Set(chunks.map(({ id }) => id)).size).toBe(2);
  isWorking = false;
  await vi.advanceTimersByTimeAsync(5000);
  expect(await results).toEqual([FILE, FILE]);
});

test("a file that the server failed to work on needs only its last chunk again", async () => {
  // Only the first last chunk leads to processing, which poll then fails; the repeated one gets
  // FILE directly, so no poll is needed.
  const { upload, indices } = await load({
    chunk: ({ isLast, count }) => (isLast && count === 1 ? { json: { processing: true } } : undefined),
    poll: () => ({ status: 500 }),
  });
  const file = makeFile(10);
  const failed = upload(file);
  await vi.advanceTimersByTimeAsync(2000);
  await expect(failed).rejects.toThrow("Обработка не удалась (500)");
  expect(await upload(file)).toEqual(FILE);
  expect(indices()).toEqual([0, 1, 2, 2]);
});

test("large files wait for one another; one that is cancelled meanwhile is never sent", async () => {
  const { upload, chunks } = await load({
    // The refusal takes a second, which keeps the first upload busy while the second is cancelled
    // in the queue. The third file's chunk 0 has count 2 and gets through.
    chunk: ({ index, count }) => (index === 0 && count === 1 ? { status: 400, afterMs: 1000 } : undefined),
  });
  const cancel = new AbortController();
  const outcomes = Promise.allSettled([
    upload(),
    upload(makeFile(7), {}, cancel.signal),
    upload(makeFile(9)),
  ]);
  await vi.advanceTimersByTimeAsync(500);
  cancel.abort();
  expect(chunks).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(500);
  expect((await outcomes).map(({ status }) => status)).toEqual(["rejected", "rejected", "fulfilled"]);
  // One chunk of the 10 MiB file and three of the 9 MiB one, each out of 3. The cancelled 7 MiB
  // file would show up as "2".
  expect(chunks.map(({ form }) => form.get("total"))).toEqual(["3", "3", "3", "3"]);
});
