/*
 * Sends large files through the client's own upload code and compares the hash made on the page
 * with that of the file fetched back from the service. The film stays in a page global, so a
 * second upload continues with the very same file. The service's record of requests shows which
 * pieces were sent, and in what order, after a cancel, a loss and a hang.
 */
import { createHash } from "node:crypto";
import { expect, type Person, type RunningService, setVisible, test } from "./fixtures";

const MB = 1_000_000;
const CHUNK_BYTES = 4 * 1024 ** 2;

declare global {
  var film: File;
  var percents: number[];
  var cancel: AbortController;
}

/** Puts a file on the page whose every piece is another; gives its hash. */
function makeFilm({ page }: Person, bytes: number): Promise<string> {
  // Each 32-bit number is its own index, so no two pieces are alike, and a lost, doubled or
  // swapped one changes the hash. Sizes have to be multiples of four, or the film comes out
  // shorter than asked.
  return page.evaluate(async (bytes) => {
    const content = new Uint32Array(bytes / 4).map((_, i) => i);
    globalThis.film = new File([content], "film.mp4");
    const hash = new Uint8Array(await crypto.subtle.digest("SHA-256", content));
    return Array.from(hash, (byte) => byte.toString(16).padStart(2, "0")).join("");
  }, bytes);
}

/** Uploads it; `cancelAt` is the percent at which the user thinks better of it. Gives the hash at the service. */
async function upload({ page }: Person, cancelAt = 101): Promise<string> {
  // An abort gives null, which becomes "cancelled" below; other errors go through and fail the
  // test. The default of 101 lies beyond the last percent, so nothing is cancelled.
  const url = await page.evaluate(async (cancelAt) => {
    globalThis.percents = [];
    const cancel = new AbortController();
    const onProgress = (percent: number) => {
      percents.push(percent);
      if (percent >= cancelAt) cancel.abort();
    };
    try {
      const { file_url } = await lib.api.uploadFile(film, null, onProgress, false, cancel.signal);
      return lib.api.signMedia(file_url!);
    } catch (error) {
      if (lib.isUploadCancelled(error)) return null;
      throw error;
    }
  }, cancelAt);
  if (!url) return "cancelled";
  const hash = createHash("sha256");
  for await (const part of (await fetch(url)).body!) hash.update(part);
  return hash.digest("hex");
}

const percentsOf = ({ page }: Person) => page.evaluate(() => percents);

const sentChunks = (service: RunningService) =>
  service.requests("POST /upload/chunk/").map(({ body }) => Number((body as { index: string }).index));

test("100 MB go up with percent, and after a cancel on from where they were", async ({
  service,
  openLab,
}) => {
  const anna = await openLab("anna");
  const hash = await makeFilm(anna, 100 * MB);
  const count = Math.ceil((100 * MB) / CHUNK_BYTES);

  expect(await upload(anna, 40)).toBe("cancelled");
  const before = await percentsOf(anna);
  // Ten pieces of 4,194,304 bytes are 41.9 MB, or 42 percent; nine would be 38, still below the
  // limit of 40.
  expect(before.at(-1)).toBe(42);
  expect(await upload(anna)).toBe(hash);
  const after = await percentsOf(anna);
  expect(after[0]).toBe(42);
  expect([...before, ...after]).toEqual([...before, ...after].sort((one, other) => one - other));
  expect(after.slice(-2)).toEqual([99, 100]);
  // A set, because the piece under way at the cancel may be sent twice. 100 MB / 4,194,304 is
  // 23.8, so there are 24 pieces, 0 to 23.
  expect([...new Set(sentChunks(service))]).toEqual(Array.from({ length: count }, (_, i) => i));
});

test("a piece that the service lost is sent again", async ({ service, openLab, expectedErrors }) => {
  expectedErrors.push(/409/);
  const anna = await openLab("anna");
  const hash = await makeFilm(anna, 10 * MB);
  service.settings({ loseChunk: 1 });
  expect(await upload(anna)).toBe(hash);
  // 10 MB make three pieces. The client goes back to the lost piece 1 and sends piece 2 after it
  // once more.
  expect(sentChunks(service)).toEqual([0, 1, 2, 1, 2]);
});

test("a piece that hangs starts anew when the client is back on screen", async ({ service, openLab }) => {
  const anna = await openLab("anna");
  await anna.page.clock.install();
  const hash = await makeFilm(anna, 10 * MB);
  service.hold("POST /upload/chunk/", "request");
  // Not awaited yet: the first piece hangs, and the steps below have to happen meanwhile.
  const stored = upload(anna);
  await service.whenHeld("POST /upload/chunk/");
  await setVisible(anna.page, false);
  await anna.page.clock.fastForward(4_000);
  await setVisible(anna.page, true);
  expect(await stored).toBe(hash);
  expect(sentChunks(service)).toEqual([0, 0, 1, 2]);
});
