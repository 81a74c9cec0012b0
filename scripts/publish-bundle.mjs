/**
 * Publishes a built client to whoever has OVK: packs it, and writes archive and manifest into the bucket's folder.
 *
 *   node scripts/publish-bundle.mjs 1097 1.1.44          for everybody
 *   node scripts/publish-bundle.mjs 1098 1.1.45 --test   for phones on the test channel
 *
 * Without them build and version are those that the client was built with. Goes to the local service unless `--to`
 * names another folder; the address that this folder has for the outside is `bucket` in the settings of OVK_CONFIG.
 * `--min-native '{"desktop":1100}'` keeps it from older apps.
 */
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join, sep } from "node:path";
import { pathToFileURL } from "node:url";
import { parseArgs } from "node:util";
import { LABEL_FILE } from "./build-label.mjs";
import { writePageConfig } from "./page-config.mjs";
import { packZip } from "./zip.mjs";

/** The bucket of the local service. */
const LOCAL_FOLDER = ".local/service/bucket";
const MANIFESTS = { all: "manifest.json", test: "manifest-test.json" };

/** @typedef {{ version: string, build: number }} Label */

/** The address of the local bucket. A running service tells its port; 4601 is the first that it tries. */
function findLocalBucket() {
  let port = 4601;
  try {
    port = JSON.parse(readFileSync(".local/service.lock", "utf8")).port || port;
  } catch {
    // the service doesn't run
  }
  return `http://127.0.0.1:${port}/bucket/`;
}

/**
 * The client's files without its source maps, which nobody outside needs and which are half of its size.
 * @param {string} client @param {Partial<Label>} [wanted] another label than it was built with
 * @returns {{ label: Label, entries: import("./zip.mjs").ZipEntry[] }}
 */
export function readClient(client, wanted = {}) {
  const read = (/** @type {string} */ name) => readFileSync(join(client, name));
  /** @type {Label} */
  const label = { ...JSON.parse(String(read(LABEL_FILE))), ...wanted };
  const page = writePageConfig(String(read("index.html")), {
    appVersion: label.version,
    appBuild: String(label.build),
  });
  /** @type {Record<string, string>} */
  const labelled = { "index.html": page, [LABEL_FILE]: JSON.stringify(label) };
  const entries = readdirSync(client, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.name.endsWith(".map"))
    .map((entry) => join(entry.parentPath, entry.name).slice(join(client, sep).length).replaceAll(sep, "/"))
    .sort()
    .map((name) => ({ name, content: labelled[name] ?? read(name) }));
  return { label, entries };
}

/**
 * Offers an archive to everybody: first its file, then the manifest that names it.
 * @param {Buffer} archive
 * @param {Label} label
 * @param {{ folder: string, address: string }} bucket
 * @param {{ channel?: keyof MANIFESTS, minNative?: Record<string, number> }} [options]
 */
export function publishArchive(archive, label, bucket, { channel = "all", minNative } = {}) {
  const folder = join(bucket.folder, "ota");
  const sha256 = createHash("sha256").update(archive).digest("hex");
  // never the same name for other bytes: browsers and networks may keep an archive
  const name = `${label.build}-${sha256.slice(0, 16)}.zip`;
  const manifest = {
    version: `${label.version}-${label.build}`,
    build: label.build,
    url: `${bucket.address}ota/${name}`,
    sha256,
    ...(minNative && { min_native: minNative }),
  };
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, name), archive);
  const file = join(folder, MANIFESTS[channel]);
  writeFileSync(`${file}.new`, JSON.stringify(manifest, null, 1));
  renameSync(`${file}.new`, file);
  return manifest;
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? "").href) {
  const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: {
      test: { type: "boolean", default: false },
      client: { type: "string", default: "dist" },
      to: { type: "string", default: LOCAL_FOLDER },
      "min-native": { type: "string" },
    },
  });
  const [build, version] = positionals;
  if (build && !/^\d+$/.test(build)) throw new Error(`"${build}" is no build number`);
  if (!existsSync(join(values.client, LABEL_FILE))) throw new Error("Build the client first: npm run build");
  const settings = process.env.OVK_CONFIG ? JSON.parse(readFileSync(process.env.OVK_CONFIG, "utf8")) : {};
  const { label, entries } = readClient(values.client, {
    ...(build && { build: Number(build) }),
    ...(version && { version }),
  });
  const bucket = { folder: values.to, address: settings.bucket ?? findLocalBucket() };
  const manifest = publishArchive(packZip(entries), label, bucket, {
    channel: values.test ? "test" : "all",
    minNative: values["min-native"] && JSON.parse(values["min-native"]),
  });
  console.log(`${manifest.version} is offered: ${manifest.url}`);
}
