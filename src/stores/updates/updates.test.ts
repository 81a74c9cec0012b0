/*
 * Puts the update lookup before stubbed servers and hosts and checks which offer comes out and how
 * it is installed. A test sets `answers`, `load` stubs the host and imports the module afresh, and
 * the lookup then reads the answers through the stubbed `fetch`. Addresses that the client opens
 * are gathered in `opened`. Both lists start empty for each test, and the stubbed globals are
 * removed after it.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { AppVersionFile } from "@/server/api/records";

/** What the servers answer, in their order; null for one that can't be reached. */
let answers: Array<AppVersionFile | number | null>;
let opened: string[];

/** The client in a host: its own build is 1.1.43, number 1096. */
async function load(host: { platform?: "ios" | "android"; bridge?: object; agent?: string } = {}) {
  // Must come before the import below: a module kept from an earlier test would still hold what it
  // read from that test's host.
  vi.resetModules();
  const { platform, bridge, agent = "" } = host;
  vi.stubGlobal("navigator", { userAgent: agent });
  vi.stubGlobal("desktopBridge", bridge);
  vi.stubGlobal("CapacitorCustomPlatform", platform && { name: platform, plugins: {} });
  // The same text answers for whatever id is asked.
  const page = { getElementById: () => ({ textContent: '{"appVersion":"1.1.43","appBuild":"1096"}' }) };
  vi.stubGlobal("document", Object.assign(new EventTarget(), { documentElement: {}, ...page }));
  vi.stubGlobal("window", Object.assign(new EventTarget(), { open: (url: string) => opened.push(url) }));
  return import(".");
}

beforeEach(() => {
  opened = [];
  answers = [];
  vi.stubGlobal("fetch", async () => {
    // Answers are used up in order, but the last one stays for all later requests. An empty list
    // gives undefined, which fails like null.
    const answer = answers.length > 1 ? answers.shift() : answers[0];
    if (answer === null || answer === undefined) throw new TypeError("no connection");
    return typeof answer === "number" ? new Response("", { status: answer }) : Response.json(answer);
  });
});
afterEach(() => vi.unstubAllGlobals());

// Parts are compared as numbers from the left: 1.10 beats 1.1.43 because 10 > 1, and 1.1.9 loses
// because 9 < 43, whatever its build. The build decides only between equal versions, as 1100 over
// 1096.
it.each<[string, AppVersionFile, boolean]>([
  ["a newer version", { version: "1.10" }, true],
  ["the same one, written longer", { version: "1.1.43.0" }, false],
  ["an older one with a higher build", { version: "1.1.9", build: 2000 }, false],
  ["a newer build", { version: "1.1.43", build: 1100 }, true],
  ["the same build", { version: "1.1.43", build: 1096 }, false],
])("offers %s: %s %s", async (_, file, isOffered) => {
  answers = [file];
  const { findAppUpdate } = await load();
  expect((await findAppUpdate()) !== null).toBe(isOffered);
});

it("tells nobody to ask from nothing newer", async () => {
  const { findAppUpdate, checkAppUpdate } = await load();
  // Each null makes `fetchVersionFile` go on to the next address, so the third request gets the
  // file.
  answers = [null, null, { version: "2" }];
  expect(await findAppUpdate()).toMatchObject({ version: "2" });
  answers = [null];
  await expect(findAppUpdate()).rejects.toThrow();
  expect(await checkAppUpdate()).toBeNull();
  // A 502 is an answer, so no further server is asked; `readVersionFile` then throws because the
  // reply isn't ok.
  answers = [502];
  await expect(findAppUpdate()).rejects.toThrow();
});

const files = {
  win: "https://dl.invalid/ovk.exe",
  linux: "https://dl.invalid/ovk.AppImage",
  linux_deb: "https://dl.invalid/ovk.deb",
  android: "javascript:alert(1)",
};
it.each([
  ["a browser", {}, { fileUrl: undefined, desktop: false }],
  ["Windows", { bridge: {}, agent: "Windows NT" }, { fileName: "ovk.exe", desktop: true }],
  [
    "a Debian package",
    { bridge: { installKind: async () => "deb" }, agent: "X11; Linux" },
    { fileUrl: files.linux_deb },
  ],
  ["a phone whose address is none", { platform: "android" as const }, { fileUrl: undefined }],
])("finds the file for %s", async (_, host, offer) => {
  answers = [{ version: "2", files }];
  const { findAppUpdate } = await load(host);
  expect(await findAppUpdate()).toMatchObject(offer);
});

it("offers nothing to an iPhone without an address", async () => {
  // `files` has no entry for this platform. The Android phone above still gets an offer without an
  // address, here there is none at all.
  answers = [{ version: "2", files }];
  const { findAppUpdate } = await load({ platform: "ios" });
  expect(await findAppUpdate()).toBeNull();
});

it("installs through the shell and says what can be done by hand when that fails", async () => {
  const installUpdate = vi.fn(async () => ({ ok: false, error: "dpkg exit 1", file: "/tmp/ovk.deb" }));
  const { installAppUpdate, updateErrorText } = await load({ bridge: { installUpdate } });
  const result = await installAppUpdate({
    version: "2",
    fileUrl: files.linux_deb,
    fileName: "ovk.deb",
    desktop: true,
  });
  expect(installUpdate).toHaveBeenCalledWith(files.linux_deb, "ovk.deb");
  expect(updateErrorText(result)).toBe(
    'Не удалось установить обновление: dpkg exit 1. Файл сохранён: /tmp/ovk.deb — установи вручную: sudo dpkg -i "/tmp/ovk.deb"',
  );
  // Loaded again without a bridge, so the same call opens a page instead of asking a shell.
  const browser = await load();
  expect(await browser.installAppUpdate({ version: "2", desktop: false })).toEqual({ result: "opened" });
  expect(opened[0]).toMatch(/\/apk\/$/);
});
