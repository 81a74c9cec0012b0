/*
 * Asks a running service for files of the bucket over HTTP and compares status, body and headers.
 * The files are written into the service's own folder first, one of them beside the bucket, to
 * show that it can't be reached. The second half changes the settings and checks the version feed
 * and the downloads page.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { startTestService } from "./test-service";

test("serves whatever lies in the bucket, in pieces too, and nothing beside it", async () => {
  const { service } = await startTestService();
  const bucket = join(service.service.store.folder, "bucket");
  mkdirSync(join(bucket, "ota"), { recursive: true });
  mkdirSync(join(bucket, "installers"));
  writeFileSync(join(bucket, "ota/manifest.json"), '{"build":7}');
  writeFileSync(join(bucket, "installers/ovk 2.exe"), "0123456789");
  writeFileSync(join(service.service.store.folder, "secret.json"), "{}");

  // The fourth origin is the primary host, as `PRIMARY` is 3 and counts from zero; the first
  // stands for the others.
  const [mirror = "", , , primary = ""] = service.origins;
  expect(service.bucket).toBe(`${mirror}/bucket/`);
  const ask = async (address: string, options: RequestInit = {}) => {
    const answer = await fetch(address, options);
    const of = (name: string) => answer.headers.get(name);
    return [
      answer.status,
      await answer.text(),
      of("content-length"),
      of("content-range"),
      of("cache-control"),
    ];
  };
  const piece = (range: string) => ({ headers: { Range: `bytes=${range}` } });
  const kept = "public, max-age=3600";

  // The file has ten bytes, numbered 0 to 9: "3-5" gives three of them, while "10-" begins past
  // the end and gets 416.
  for (const [address, options, answer] of [
    [`${service.bucket}ota/manifest.json?t=1`, {}, [200, '{"build":7}', "11", null, "no-cache"]],
    [`${primary}/bucket/installers/ovk%202.exe`, {}, [200, "0123456789", "10", null, kept]],
    [`${primary}/dl/ovk%202.exe`, piece("3-5"), [206, "345", "3", "bytes 3-5/10", kept]],
    [`${primary}/dl/ovk%202.exe`, { method: "HEAD" }, [200, "", "10", null, kept]],
    [`${primary}/dl/ovk%202.exe`, piece("10-"), [416, "", null, "bytes */10", kept]],
  ] as const) {
    expect(await ask(address, options)).toEqual(answer);
  }
  // The encoded slashes keep `fetch` from resolving the dots itself, so these paths reach the
  // service as written.
  for (const address of [
    `${mirror}/dl/ovk%202.exe`,
    `${mirror}/apk/`,
    `${primary}/bucket/ota/`,
    `${primary}/bucket/..%2fsecret.json`,
    `${primary}/dl/..%2f..%2fsecret.json`,
    `${primary}/bucket/%00`,
    `${primary}/bucket/%zz`,
  ]) {
    expect([address, (await fetch(address)).status]).toEqual([address, 404]);
  }

  const newestApp = { version: "2.0", build: 9, notes: "<b>", files: { win: "https://dl.invalid/ovk.exe" } };
  service.settings({ newestApp });
  for (const origin of service.origins) {
    expect(await (await fetch(`${origin}/apk/version.json?t=5`)).json()).toEqual(newestApp);
  }
  const page = await (await fetch(`${primary}/apk/`)).text();
  expect(page).toContain('<a href="https://dl.invalid/ovk.exe">win</a>');
  // The notes are text, and their markup must arrive escaped.
  expect(page).toContain("&lt;b&gt;");
});
