/*
 * Builds a tiny client in a temporary folder, reads it with and without another build number, then
 * packs it and publishes the archive on both channels. What is returned gets compared with what
 * lies on disk, so manifest, archive and label have to agree.
 */
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { CONFIG_SLOT, writePageConfig } from "./page-config.mjs";
import { publishArchive, readClient } from "./publish-bundle.mjs";
import { packZip } from "./zip.mjs";

it("packs a client under the label that it also gives itself, and offers it", () => {
  const folder = mkdtempSync(join(tmpdir(), "ovk-publish-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const client = join(folder, "dist");
  mkdirSync(join(client, "assets"), { recursive: true });
  // Gives the page a setting before the label exists; readClient later writes into this same page
  // and must keep webHost.
  writeFileSync(join(client, "index.html"), writePageConfig(CONFIG_SLOT, { webHost: "https://a.invalid" }));
  writeFileSync(join(client, "build.json"), '{"version":"1.1","build":7}');
  writeFileSync(join(client, "assets/main.js"), "start()");
  writeFileSync(join(client, "assets/main.js.map"), "{}");

  expect(readClient(client).label).toEqual({ version: "1.1", build: 7 });
  const { label, entries } = readClient(client, { build: 8 });
  // The map is left out, and the names are sorted, which the indexes 1 and 2 below rely on.
  expect(entries.map(({ name }) => name)).toEqual(["assets/main.js", "build.json", "index.html"]);
  expect(String(entries[1]?.content)).toBe('{"version":"1.1","build":8}');
  expect(String(entries[2]?.content)).toContain(
    '{"webHost":"https://a.invalid","appVersion":"1.1","appBuild":"8"}',
  );

  const bucket = { folder: join(folder, "bucket"), address: "https://b.invalid/" };
  const archive = packZip(entries);
  for (const [channel, file] of [
    ["all", "manifest.json"],
    ["test", "manifest-test.json"],
  ] as const) {
    const manifest = publishArchive(archive, label, bucket, { channel, minNative: { desktop: 5 } });
    expect(JSON.parse(readFileSync(join(bucket.folder, "ota", file), "utf8"))).toEqual(manifest);
    expect(manifest).toMatchObject({ version: "1.1-8", build: 8, min_native: { desktop: 5 } });
    // Without the address, "ota/8-….zip" remains, which is also the path inside the bucket's
    // folder. Both rounds share that name, since it depends on build and bytes, not on the
    // channel.
    const name = manifest.url.replace(bucket.address, "");
    expect(readFileSync(join(bucket.folder, name)).equals(archive)).toBe(true);
  }
});
