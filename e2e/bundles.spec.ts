import { readFileSync } from "node:fs";
import { join } from "node:path";
import { atMost } from "../scripts/patience.mjs";
import { publishArchive, readClient } from "../scripts/publish-bundle.mjs";
import { packZip, type ZipEntry } from "../scripts/zip.mjs";
import { expect, type RunningService } from "./fixtures";
import { openShell, test } from "./shell";

/** Stands in the first thing that the client draws, whatever screen that is. */
const FIRST_DRAWN = "`route-transition ";

const textOf = ({ content }: ZipEntry) => String(content);

/** The client's files with one of them broken. */
function breakFile(
  entries: ZipEntry[],
  isMeant: (entry: ZipEntry) => boolean,
  act: (code: string) => string,
) {
  const broken = entries.find(isMeant);
  if (!broken) throw new Error("the built client has no such file");
  return entries.map((entry) => (entry === broken ? { ...entry, content: act(textOf(entry)) } : entry));
}

const isDrawing = (entry: ZipEntry) => /\.js$/.test(entry.name) && textOf(entry).includes(FIRST_DRAWN);
const drawWith = (code: string) => (all: string) =>
  all.replace(FIRST_DRAWN, `(()=>{${code}})()+${FIRST_DRAWN}`);

function publish(service: RunningService, build: number, change = (entries: ZipEntry[]) => entries) {
  const { label, entries } = readClient("dist", { build });
  const bucket = { folder: join(service.service.store.folder, "bucket"), address: service.bucket };
  // packing them tightly would take longer than all the rest
  const files = change(entries).map((entry) => ({ ...entry, method: 0 }));
  return publishArchive(packZip(files), label, bucket).version;
}

test("whoever has OVK keeps a client that works, whatever breaks in a new one", async ({ service }) => {
  test.slow();
  const page = readFileSync("dist/index.html", "utf8");
  const entry = /<script type="module"[^>]* src="\/([^"]+)"/.exec(page)?.[1];
  const isEntry = ({ name }: ZipEntry) => name === entry;
  const broken: Array<[string, (entries: ZipEntry[]) => ZipEntry[], drawn: number]> = [
    ["a syntax error", (entries) => breakFile(entries, isEntry, (code) => `}${code}`), 0],
    ["a missing script", (entries) => entries.filter((file) => !isEntry(file)), 0],
    [
      "an error in the first drawing",
      (entries) => breakFile(entries, isDrawing, drawWith("throw Error('broken')")),
      0,
    ],
    ["an endless loop", (entries) => breakFile(entries, isDrawing, drawWith("for(;;);")), -3],
  ];

  const shell = await openShell(service, {
    firstBundleCheckMs: 1,
    bundleCheckMs: 300,
    trialMs: atMost(2500),
    probeMs: atMost(500),
  });
  const switchTo = async (version: string) => {
    await shell.untilLogged(`ota: скачан ${version}`);
    await shell.withPage((client) => client.evaluate(() => void desktopBridge.otaApply()));
  };
  const isDrawn = () => shell.withPage((client) => expect(client.locator("#auth-login")).toBeVisible());
  try {
    for (const [index, [name, change, drawn]] of broken.entries()) {
      await test.step(name, async () => {
        const version = publish(service, 101 + index, change);
        await switchTo(version);
        expect(await shell.untilLogged(`с — откат ${version}`)).toContain(`"drawn":${drawn},`);
        await isDrawn();
      });
    }
    const version = publish(service, 200);
    await switchTo(version);
    await shell.untilLogged(`ota: работает ${version}`);
    await isDrawn();
  } finally {
    await shell.close();
  }
});
