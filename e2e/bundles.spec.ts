/*
 * Tests that the desktop shell survives a broken update of the client. Each round publishes the
 * built client with one fault, waits until the running shell has downloaded it, applies it and
 * expects the log to tell of the return from it. The next round begins by checking that the
 * sign-in is visible, which proves that the shell came back to a client that works. A sound
 * version at the end has to stay.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { atMost } from "../scripts/patience.mjs";
import { publishArchive, readClient } from "../scripts/publish-bundle.mjs";
import { packZip, type ZipEntry } from "../scripts/zip.mjs";
import { expect, type RunningService } from "./fixtures";
import { openShell, test } from "./shell";

/** Stands in the first thing that the client draws, whatever screen that is. */
const FIRST_DRAWN = "`route-transition ";

const textOf = ({ content }: ZipEntry) => String(content);

type Change = (entries: ZipEntry[]) => ZipEntry[];

/** The client's files with one of them broken. */
function breakFile(
  entries: ZipEntry[],
  isMeant: (entry: ZipEntry) => boolean,
  act: (code: string) => string,
) {
  // Without this check a changed build could leave the files whole, and the test would wait for a
  // rollback that has no cause.
  const broken = entries.find(isMeant);
  if (!broken) throw new Error("the built client has no such file");
  return entries.map((entry) => (entry === broken ? { ...entry, content: act(textOf(entry)) } : entry));
}

const isDrawing = (entry: ZipEntry) => /\.js$/.test(entry.name) && textOf(entry).includes(FIRST_DRAWN);
/**
 * Puts a call in front of the template string, so the code runs at the moment the first drawing
 * evaluates it. The script still parses and loads, unlike the one with a syntax error.
 */
const drawWith = (code: string) => (all: string) =>
  all.replace(FIRST_DRAWN, `(()=>{${code}})()+${FIRST_DRAWN}`);

function publish(service: RunningService, build: number, change: Change = (entries) => entries) {
  const { label, entries: all } = readClient("dist", { build });
  // the way in needs neither pictures nor sounds
  const entries = all.filter(({ name }) => /^[^/]+$|\.(js|css)$/.test(name));
  // The archive goes into a folder of the service's own store, and the address is the one under
  // which the service gives it out.
  const bucket = { folder: join(service.service.store.folder, "bucket"), address: service.bucket };
  // packing them tightly would take longer than all the rest
  const files = change(entries).map((entry) => ({ ...entry, method: 0 }));
  return publishArchive(packZip(files), label, bucket).version;
}

test("whoever has OVK keeps a client that works, whatever breaks in a new one", async ({ service }) => {
  test.slow();
  const page = readFileSync("dist/index.html", "utf8");
  // Taken without the leading slash, to match the names of the archive's entries.
  const entry = /<script type="module"[^>]* src="\/([^"]+)"/.exec(page)?.[1];
  const isEntry = ({ name }: ZipEntry) => name === entry;
  // The number is what the shell is expected to log as drawn when it gives the version up.
  const broken: Array<[string, Change, drawn: number]> = [
    ["a syntax error", (entries) => breakFile(entries, isEntry, (code) => `}${code}`), 0],
    ["a missing script", (entries) => entries.filter((file) => !isEntry(file)), 0],
    [
      "an error in the first drawing",
      (entries) => breakFile(entries, isDrawing, drawWith("throw Error('broken')")),
      0,
    ],
    ["an endless loop", (entries) => breakFile(entries, isDrawing, drawWith("for(;;);")), -3],
  ];

  // Short times keep the rounds quick: the shell looks for a new version every 300 ms.
  const shell = await openShell(service, {
    firstBundleCheckMs: 1,
    bundleCheckMs: 300,
    trialMs: atMost(1500),
    probeMs: atMost(300),
  });
  const isThere = (client: Page) => expect(client.locator("#auth-login")).toBeVisible();
  /** Switches from a client that works, whatever was there before. */
  const offer = async (build: number, change?: Change) => {
    const version = publish(service, build, change);
    await shell.untilLogged(`ota: скачан ${version}`);
    await shell.withPage(async (client) => {
      await isThere(client);
      // The promise is dropped with void, since applying the version replaces the page that would
      // have to wait for it.
      await client.evaluate(() => void desktopBridge.otaApply());
    });
    return version;
  };
  for (const [index, [name, change, drawn]] of broken.entries()) {
    await test.step(name, async () => {
      // Builds 101 to 104, so each is newer than the one before, and 200 below is newer than them
      // all.
      const version = await offer(101 + index, change);
      expect(await shell.untilLogged(`с — откат ${version}`)).toContain(`"drawn":${drawn},`);
    });
  }
  const version = await offer(200);
  await shell.untilLogged(`ota: работает ${version}`);
  await shell.withPage(isThere);
});
