/*
 * Runs the phone's update code against a simulated updater, bucket and localStorage. `start` loads
 * pages until one can draw, going through `bootOta` each time, and `check` makes the running
 * client look at the manifest. A test puts manifests into `files`, calls `check` and often
 * `start`, then reads the outcome from `phone`, `storage` and the log. Modules are reset at each
 * load, so what one client leaves to the next lies in `phone` and `storage`.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { PhoneBundle } from "@/platform/host";
import type { OtaManifest } from "@/platform/ota";

const BUCKET = "https://bucket.invalid/";
const APP_BUILD = 1096;

/**
 * Acceptable by default: the archive lies in the bucket's `ota/` folder and the digest has 64
 * lowercase digits. `over` replaces single fields.
 */
const manifest = (build: number, over: Partial<OtaManifest> = {}): OtaManifest => ({
  version: `1.1-${build}`,
  build,
  url: `${BUCKET}ota/${build}.zip`,
  sha256: "a".repeat(64),
  ...over,
});

/** What the bucket holds, by file name. */
let files: Record<string, unknown>;
let storage: Map<string, string>;
/** The phone's updater: what it has downloaded, and what it loads the page from. */
let phone: {
  bundles: PhoneBundle[];
  /**
   * Id of the loaded bundle: "builtin", or the build as text.
   */
  running: string;
  /**
   * The bundle that last reported itself ready; the phone falls back to it when another can't
   * draw.
   */
  confirmed: string;
  nativeBuild: string;
  /**
   * Makes `set` and `reset` load nothing and never answer.
   */
  isDeaf: boolean;
};
/** Bundles that load and then can't draw. */
let broken: string[];

const buildOf = (id: string): number => (id === "builtin" ? APP_BUILD : Number(id));

/** As much of a page as the client's own half of updates looks at. */
function openPage() {
  // The page's build follows `phone.running`, which is what makes a load run one client or
  // another.
  const config = { appVersion: "1.1", appBuild: String(buildOf(phone.running)), bucket: BUCKET };
  const document = {
    visibilityState: "visible",
    documentElement: {},
    getElementById: () => ({ textContent: JSON.stringify(config) }),
  };
  const window = new EventTarget();
  vi.stubGlobal("window", window);
  vi.stubGlobal("document", Object.assign(new EventTarget(), document));
  vi.stubGlobal("location", { pathname: "/chat", search: "" });
  return window;
}

/** Loads the page as the phone does, again and again until a client stands. */
async function start(): Promise<void> {
  vi.resetModules();
  const page = openPage();
  let leave = () => {};
  // Once a bundle is switched, the updater's call never settles. This promise ends the race with
  // `bootOta` instead, and `start` goes round again with the new `phone.running`.
  const gone = new Promise<true>((resolve) => {
    leave = () => resolve(true);
  });
  const load = (id: string) => {
    if (!phone.isDeaf) {
      phone.running = id;
      leave();
    }
    return new Promise<never>(() => {}); // nobody is there any more to hear the answer
  };
  const CapacitorUpdater = {
    notifyAppReady: async () => void (phone.confirmed = phone.running),
    current: async () => ({ bundle: { id: phone.running } }),
    list: async () => ({ bundles: phone.bundles }),
    download: async ({ version, url }: { version: string; url: string }) => {
      // `ota/1200.zip` gives the id "1200", which `buildOf` turns back into 1200.
      const bundle = { id: /(\d+)\.zip/.exec(url)![1]!, version, status: "pending" };
      phone.bundles.push(bundle);
      return bundle;
    },
    set: ({ id }: { id: string }) => load(id),
    reset: () => load("builtin"),
  };
  const App = { getInfo: async () => ({ build: phone.nativeBuild }), addListener: async () => ({}) };
  vi.stubGlobal("CapacitorCustomPlatform", { name: "android", plugins: { App, CapacitorUpdater } });

  const { bootOta } = await import("@/platform/ota");
  const isReloading = await Promise.race([bootOta(), gone]);
  if (isReloading) return start();
  if (!broken.includes(phone.running)) {
    page.dispatchEvent(new CustomEvent("velk:ready"));
    return;
  }
  // No ready event was sent for this bundle, so the phone returns to the confirmed one, for
  // example from "1200" to "builtin".
  phone.running = phone.confirmed;
  return start();
}

/**
 * Imported at every call, because `start` resets the modules: a reference kept from before would
 * belong to the previous page.
 */
const updates = () => import(".");
/**
 * Forced, since a second check within half an hour would otherwise be skipped.
 */
const check = async () => (await updates()).checkOtaUpdate(true);
const log = async () => (await import("@/platform/log")).formatAppLog();

beforeEach(async () => {
  storage = new Map();
  files = {};
  broken = [];
  phone = { bundles: [], running: "builtin", confirmed: "builtin", nativeBuild: "40", isDeaf: false };
  vi.stubGlobal("navigator", { userAgent: "", language: "ru" });
  vi.stubGlobal("localStorage", {
    getItem: (key: string) => storage.get(key) ?? null,
    setItem: (key: string, value: string) => storage.set(key, value),
    removeItem: (key: string) => storage.delete(key),
  });
  vi.stubGlobal("fetch", async (address: string) => {
    // Only the last part of the path counts, so the `?t=` query doesn't matter. A name that isn't
    // in `files` gives a 404, which the client takes as no manifest.
    const file = files[new URL(address).pathname.split("/").at(-1)!];
    return file ? Response.json(file) : new Response("", { status: 404 });
  });
  await start();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("downloads a newer client, runs it from the next start on, and keeps it", async () => {
  files["manifest.json"] = manifest(1200);
  await check();
  expect([phone.running, await (await updates()).isOtaPending()]).toEqual(["builtin", true]);
  await start();
  expect(phone).toMatchObject({ running: "1200", confirmed: "1200" });
  expect(await log()).toContain("ota: работает 1.1-1200");
  expect([await (await updates()).isOtaPending(), storage.has("velk:ota-pending")]).toEqual([false, false]);
  expect(await (await updates()).getBundleInfo()).toEqual({ ota: true, native: "40" });
  await check();
  expect(phone.bundles).toHaveLength(1);
});

it("takes back a client that can't draw, and never tries it again", async () => {
  broken = ["1200"];
  files["manifest.json"] = manifest(1200);
  await check();
  await start();
  expect(phone.running).toBe("builtin");
  expect(await log()).toContain("ota: 1.1-1200 не запустился, остаёмся на 1.1-1096");
  await check();
  await start();
  // The failed version is marked as bad, so `look` stops before it downloads or stores anything;
  // 1201 below is another version and goes through.
  expect([phone.bundles.length, storage.has("velk:ota-pending")]).toEqual([1, false]);
  files["manifest.json"] = manifest(1201);
  await check();
  await start();
  expect(phone.running).toBe("1201");
});

it("returns to the client that came with the app when a newer one is taken back", async () => {
  files["manifest.json"] = manifest(1200);
  await check();
  await start();
  // The first check ran in the builtin client and stored its build, 1096, for app build 40. Now
  // 1096 is not above that while 1200 runs, so `look` leaves the id "builtin" for the next start
  // and downloads nothing.
  files["manifest.json"] = manifest(APP_BUILD);
  await check();
  await start();
  expect(phone.running).toBe("builtin");
});

// The address with `..` begins with the right folder as text but resolves to `media/1200.zip`. The
// app that is too old has build 40 where 41 is needed, and 1000 is below the builtin 1096.
it.each<[string, unknown]>([
  ["another server's archive", manifest(1200, { url: "https://other.invalid/ota/1200.zip" })],
  ["an address that climbs out", manifest(1200, { url: `${BUCKET}ota/../media/1200.zip` })],
  ["a digest in capitals", manifest(1200, { sha256: "A".repeat(64) })],
  ["a build that is text", { ...manifest(1200), build: "1200" }],
  ["an app that is too old", manifest(1200, { min_native: { android: 41 } })],
  ["an older build", manifest(1000)],
  ["no manifest", ["1200"]],
])("downloads nothing for %s", async (_, file) => {
  files["manifest.json"] = file;
  await check();
  expect(phone.bundles).toEqual([]);
  // An empty build is read as 0, which stops the download even though this manifest is good and
  // asks for no least build.
  phone.nativeBuild = "";
  files["manifest.json"] = manifest(1200);
  await check();
  expect(phone.bundles).toEqual([]);
});

it("follows the test channel while that has the newer client", async () => {
  const { setOtaTestChannel, getOtaTestChannel } = await updates();
  files["manifest.json"] = manifest(1200);
  // Both builds are 1200, and a tie goes to the test channel. Later its 1150 loses to the usual
  // 1200.
  files["manifest-test.json"] = manifest(1200, { version: "1.2-1200" });
  await setOtaTestChannel(true);
  expect(getOtaTestChannel()).toBe(true);
  expect(phone.bundles.map(({ version }) => version)).toEqual(["1.2-1200"]);
  files["manifest-test.json"] = manifest(1150);
  await check();
  expect(JSON.parse(storage.get("velk:ota-pending")!)).toMatchObject({ version: "1.1-1200" });
  // Leaving the channel drops the waiting client before the new check, and with no manifest to be
  // found nothing takes its place.
  files["manifest.json"] = undefined;
  await setOtaTestChannel(false);
  expect(storage.has("velk:ota-pending")).toBe(false);
});

it("goes on with this client when the phone doesn't switch", async () => {
  files["manifest.json"] = manifest(1200);
  await check();
  vi.useFakeTimers();
  phone.isDeaf = true;
  const { applyOtaNow, isOtaPending } = await updates();
  // Not awaited yet: the phone never answers, so this settles only when the fake clock passes the
  // five-second limit.
  const applying = applyOtaNow("кнопка");
  await vi.advanceTimersByTimeAsync(5000);
  expect([await applying, await isOtaPending()]).toEqual([false, false]);
  expect(await log()).toContain("ota: не переключился на 1.1-1200: нет перезагрузки за 5 с");
});
