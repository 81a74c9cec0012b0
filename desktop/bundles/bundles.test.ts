import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { publishArchive } from "../../scripts/publish-bundle.mjs";
import { packZip } from "../../scripts/zip.mjs";
import { startTestShell, TEST_CONFIG, TestHost } from "../test-host";
import { createBundles } from ".";

const disk = vi.hoisted(() => ({ isFull: false }));
vi.mock("node:fs/promises", async (load) => {
  const real = await load<typeof import("node:fs/promises")>();
  const writeFile: typeof real.writeFile = async (...details) => {
    if (disk.isFull && String(details[0]).endsWith(".js")) throw new Error("ENOSPC: no space left on device");
    return real.writeFile(...details);
  };
  return { ...real, writeFile };
});

let host: TestHost;
beforeEach(() => {
  host = new TestHost();
  mkdirSync(host.folders.dist, { recursive: true });
  writeFileSync(join(host.folders.dist, "index.html"), "built in");
  writeFileSync(join(host.folders.dist, "build.json"), '{"version":"1.1.43","build":1096}');
});
afterEach(() => {
  disk.isFull = false;
  vi.useRealTimers();
});

const bucket = () => ({ folder: join(host.folder, "bucket"), address: TEST_CONFIG.bucket });
const pageOf = (build: number) => [
  { name: "index.html", content: `client ${build}` },
  { name: "assets/main.js", content: `start(${build})` },
];
const publish = (build: number, archive = packZip(pageOf(build))) =>
  publishArchive(archive, { version: "1.2", build }, bucket());

/** The shell starts, on whatever the last run left. */
function start() {
  host = new TestHost(host.folder);
  host.onFetch = (address) => {
    const file = join(host.folder, "bucket", address.slice(TEST_CONFIG.bucket.length).replace(/\?.*/, ""));
    return existsSync(file) ? new Response(readFileSync(file)) : new Response("", { status: 404 });
  };
  const { shell, window } = startTestShell(host);
  shell.logLine("start");
  const bundles = createBundles(shell);
  bundles.init();
  return {
    bundles,
    window,
    served: () => readFileSync(join(bundles.root(), "index.html"), "utf8"),
    log: () => readFileSync(shell.logFile, "utf8").match(/ota: .*/g) ?? [],
    folders: () => readdirSync(join(host.folders.userData, "ota")).filter((name) => name !== "state.json"),
  };
}

it("always has a client that works, whatever is offered", async () => {
  const { bundles, served, log, folders } = start();
  const good = packZip(pageOf(1100));
  const manifestFile = () => join(bucket().folder, "ota/manifest.json");
  const archiveFile = (url: string) => join(bucket().folder, url.slice(TEST_CONFIG.bucket.length));
  const failed = (reason: string) => `ota: проверка не удалась Error: ${reason}`;

  const offers: Array<[string, () => void, string?]> = [
    ["nothing", () => {}],
    ["no archive", () => rmSync(archiveFile(publish(1100).url))],
    [
      "half an archive",
      () => writeFileSync(archiveFile(publish(1100).url), good.subarray(0, 200)),
      "ota: не сошлась sha256 1.2-1100",
    ],
    ["half an archive with its own digest", () => publish(1100, good.subarray(0, 200)), failed("не zip")],
    [
      "another archive",
      () => writeFileSync(archiveFile(publish(1100).url), packZip(pageOf(1101))),
      "ota: не сошлась sha256 1.2-1100",
    ],
    ["no archive at all", () => publish(1100, Buffer.from("<h1>Not found</h1>")), failed("не zip")],
    [
      "a name that climbs out",
      () => publish(1100, packZip([...pageOf(1100), { name: "../../settings.json", content: "{}" }])),
      failed("путь вне каталога: ../../settings.json"),
    ],
    [
      "an unknown compression",
      () => publish(1100, packZip([...pageOf(1100), { name: "a.js", content: "", method: 93 }])),
      failed("сжатие 93"),
    ],
    ["no page", () => publish(1100, packZip([{ name: "dist/index.html", content: "" }]))],
    [
      "more than the disk holds",
      () => {
        disk.isFull = true;
        publish(1100);
      },
      failed("ENOSPC: no space left on device"),
    ],
    [
      "a broken manifest",
      () => writeFileSync(manifestFile(), '{"version":'),
      "ota: проверка не удалась SyntaxError",
    ],
  ];
  for (const [name, offer, line] of offers) {
    offer();
    const before = log().length;
    await bundles.check();
    expect([name, bundles.info().pending, served(), folders()]).toEqual([name, false, "built in", []]);
    expect(log().slice(before).join()).toContain(line ?? "");
    expect(log().length - before).toBe(line ? 1 : 0);
    expect(existsSync(join(host.folders.userData, "settings.json"))).toBe(false);
  }

  disk.isFull = false;
  publish(1100);
  await bundles.check();
  expect(bundles.info()).toEqual({
    ota: false,
    version: null,
    pending: true,
    builtinVersion: "1.1.43",
    builtinBuild: 1096,
  });
  expect(served()).toBe("built in");
});

it("tries a new client and keeps it once it has drawn itself", async () => {
  publish(1100);
  await start().bundles.check();
  const first = start();
  expect(first.served()).toBe("client 1100");
  first.bundles.watch();
  first.bundles.ready();

  publish(1101);
  await first.bundles.check();
  expect(first.folders()).toHaveLength(2);
  expect(first.bundles.applyNow()).toBe(true);
  expect([first.served(), first.window.loads.at(-1)]).toEqual(["client 1101", "reload"]);
  first.bundles.ready();
  expect(first.folders()).toHaveLength(1);
  expect(first.bundles.applyNow()).toBe(false);
  expect(start().served()).toBe("client 1101");

  // the offer goes back to the installer's client
  publish(1096);
  await first.bundles.check();
  const back = start();
  expect(back.served()).toBe("built in");
  publish(1101);
  await back.bundles.check();
  expect(start().served()).toBe("client 1101");
});

it.each<[string, () => unknown, number | null, string]>([
  ["draws nothing", () => 0, 0, "reload"],
  ["hangs", () => new Promise(() => {}), -3, "restart"],
  ["can't be asked", () => Promise.reject(new Error("gone")), -2, "reload"],
  ["has only lost its word", () => 2, null, ""],
])("judges a client that keeps silent by what it has drawn: one that %s", async (_, answer, drawn, load) => {
  publish(1100);
  await start().bundles.check();
  vi.useFakeTimers();
  const { bundles, window, served, log } = start();
  window.onRun = answer;
  window.loads.length = 0;
  bundles.watch();
  await vi.advanceTimersByTimeAsync(59_999);
  expect(served()).toBe("client 1100");
  await vi.advanceTimersByTimeAsync(3001);
  expect(window.loads.join()).toBe(load);
  if (drawn === null) {
    expect(served()).toBe("client 1100");
    expect(log().at(-2)).toBe("ota: сигнала не было, но интерфейс отрисован — оставляем 1.2-1100");
    return;
  }
  expect(served()).toBe("built in");
  const page = { drawn, url: "app://velk/", loading: false, crashed: false, visible: true };
  expect(log().at(-1)).toBe(`ota: нет подтверждения за 60 с — откат 1.2-1100 ${JSON.stringify(page)}`);
  vi.useRealTimers();
  await bundles.check();
  expect(bundles.info().pending).toBe(false);
});

it("gives up a client with which the shell ended, and never fetches it again", async () => {
  publish(1100);
  await start().bundles.check();
  start();
  const { bundles, served } = start();
  expect(served()).toBe("built in");
  await bundles.check();
  expect(bundles.info().pending).toBe(false);
});

it("looks for newer ones after 15 seconds, then every half hour", async () => {
  vi.useFakeTimers();
  const { bundles } = start();
  const asked: string[] = [];
  host.onFetch = (address) => {
    asked.push(address);
    return new Response("", { status: 502 });
  };
  const stop = bundles.startChecks();
  const counts = [];
  for (const seconds of [14, 1, 1784, 1, 1800]) {
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    counts.push(asked.length);
  }
  expect(counts).toEqual([0, 1, 1, 2, 3]);
  expect(asked[0]).toMatch(/^https:\/\/files\.ovk\.invalid\/bucket\/ota\/manifest\.json\?t=\d+$/);
  stop();
});

it("leaves the files alone that it serves when the same archive comes under another label", async () => {
  const archive = packZip(pageOf(1100));
  publish(1100, archive);
  await start().bundles.check();
  const { bundles, served } = start();
  bundles.ready();
  publishArchive(archive, { version: "1.3", build: 1100 }, bucket());
  disk.isFull = true; // whatever it tried to extract would break off
  await bundles.check();
  expect([served(), bundles.info().pending]).toEqual(["client 1100", false]);
});
