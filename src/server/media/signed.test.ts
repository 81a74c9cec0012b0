/*
 * Tests the cache of signed addresses with a fake clock, a localStorage kept in a map and a fetch
 * that records what it is asked for. The cache reads its store once, while its module loads, so a
 * restart inside a test acts as a page reload: the map of stored texts survives it, the module's
 * own maps don't. The list of requested keys also numbers the answers, which tells a fresh address
 * from a cached one.
 */
import { beforeEach, expect, it, vi } from "vitest";

const HOUR_MS = 3_600_000;
const stored = new Map<string, string>();
let signed: string[];
let media: typeof import("./signed");

/** The page's next start: only what was stored is left. */
async function restart() {
  // Without the reset the import would return the same instance, its maps still filled.
  vi.resetModules();
  media = await import("./signed");
}

beforeEach(async () => {
  vi.useFakeTimers({ toFake: ["Date", "setTimeout", "clearTimeout"] });
  stored.clear();
  signed = [];
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
  });
  vi.stubGlobal("fetch", async (address: string) => {
    signed.push(new URL(address).searchParams.get("key")!);
    if (signed.at(-1) === "gone") return Response.json({}, { status: 404 });
    return Response.json({ url: `https://own/${signed.length}` });
  });
  // Comes last, since loading the module already reads the clock and localStorage.
  await restart();
});

it("keeps what came with a record for 20 hours from its first delivery, over a restart too", async () => {
  const delivery = { "s3://a": "https://given/a", "s3://empty": "", "/media/b": "https://given/b" };
  media.rememberSignedUrls(delivery);
  vi.advanceTimersByTime(10 * HOUR_MS);
  // The same address again must not extend the 20 hours, so the entry still ends at hour 20, not
  // 30.
  media.rememberSignedUrls(delivery);
  await restart();
  expect(["s3://a", "s3://empty"].map(media.cachedMediaUrl)).toEqual(["https://given/a", ""]);
  // Exactly 20 hours have passed now, and an entry whose end equals the current time counts as
  // expired.
  vi.advanceTimersByTime(10 * HOUR_MS);
  expect(media.cachedMediaUrl("s3://a")).toBe("");
  await restart();
  expect(media.cachedMediaUrl("s3://a")).toBe("");
});

it("asks once for all who want the same medium, and anew after 50 minutes or a failure", async () => {
  const ask = () => media.signedMediaUrl("s3://a");
  expect(await Promise.all([ask(), ask()])).toEqual(["https://own/1", "https://own/1"]);
  vi.advanceTimersByTime(HOUR_MS);
  expect(await ask()).toBe("https://own/2");
  // A failed request is removed from the shared ones, so the second attempt reaches the server
  // again.
  for (let attempt = 0; attempt < 2; attempt++) {
    await expect(media.signedMediaUrl("s3://gone")).rejects.toThrow("sign failed");
  }
  expect(signed).toEqual(["a", "a", "gone", "gone"]);
});

it("lets a record that is drawn again bring no old address back", async () => {
  const old = { "s3://a": "https://given/old" };
  media.rememberSignedUrls(old);
  media.rememberSignedUrls({ "s3://a": "https://given/new" });
  media.rememberSignedUrls(old);
  expect(media.cachedMediaUrl("s3://a")).toBe("https://given/new");
});

it("asks for another address when one ran out early, and not when the medium itself is damaged", async () => {
  media.rememberSignedUrls({ "s3://a": "https://given/dead" });
  const renew = () => media.renewedMediaUrl("s3://a", "https://given/dead");
  // two rows may show the same picture
  expect(await Promise.all([renew(), renew()])).toEqual(["https://own/1", "https://own/1"]);
  // The dead address was delivered before, so it can't push out the renewed one.
  media.rememberSignedUrls({ "s3://a": "https://given/dead" });
  expect(media.cachedMediaUrl("s3://a")).toBe("https://own/1");
  // This address was signed at the current fake time. At an age under 10 seconds the medium is
  // blamed, and no request follows.
  expect(await media.renewedMediaUrl("s3://a", "https://own/1")).toBe("");
  expect(await media.renewedMediaUrl("/media/open.png", "https://host/media/open.png")).toBe("");
  expect(signed).toEqual(["a"]);
});

it("stores the 600 that were used last", () => {
  const urls = Array.from({ length: 601 }, (_, count) => [`s3://${count}`, "https://given"]);
  media.rememberSignedUrls(Object.fromEntries(urls));
  // The new address moves key 0 behind key 600. Of the 601 entries the last 600 are written, so
  // key 1 drops out and key 2 comes first.
  media.rememberSignedUrls({ "s3://0": "https://newer" });
  vi.advanceTimersByTime(1500);
  const keys = Object.keys(JSON.parse(stored.get("velk:signed")!));
  expect([keys.length, keys[0], keys.at(-1)]).toEqual([600, "s3://2", "s3://0"]);
});

it("stores nothing more once the account is being left", async () => {
  media.rememberSignedUrls({ "s3://a": "https://given/a" });
  // Imported only now, to get the instance that the reloaded module uses. The write is already
  // scheduled and checks the freeze when its timer fires.
  (await import("@/server/cache")).freezeCaches();
  vi.advanceTimersByTime(1500);
  expect([...stored.keys()]).toEqual([]);
});

// In the last case 9e15 lies far in the future, so the entry for b is refused for its numeric url
// alone.
it.each(["{", "null", '{"s3://a": null, "s3://b": {"url": 7, "exp": 9e15}}'])(
  "starts empty from a damaged store: %s",
  async (text) => {
    stored.set("velk:signed", text);
    // The module loaded before this text was stored, so it has to load again to read it.
    await restart();
    expect(["s3://a", "s3://b"].map(media.cachedMediaUrl)).toEqual(["", ""]);
  },
);

it("shows a file that was sent from here without asking for it, until its address is gone", async () => {
  media.keepLocalMedia("s3://a", "blob:a");
  expect(await media.signedMediaUrl("s3://a")).toBe("blob:a");
  expect(signed).toEqual([]);
  expect(await media.renewedMediaUrl("s3://a", "blob:a")).toBe("https://own/1");
  expect(media.cachedMediaUrl("s3://a")).toBe("https://own/1");
  // a copy whose file never left
  expect(await media.renewedMediaUrl("blob:b", "blob:b")).toBe("");
});
