/*
 * Packs small archives in memory, runs `unzip` on them and checks the files on disk or the message
 * of the rejection. Each call of `extract` gets a numbered folder below one temporary root, which
 * is removed after the tests. Several refusal cases take the same good archive and overwrite one
 * number in it, so that a single field is to blame for the error.
 */
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, it } from "vitest";
import { packZip } from "../../scripts/zip.mjs";
import { unzip } from "./zip";

const root = mkdtempSync(join(tmpdir(), "ovk-zip-"));
afterAll(() => rmSync(root, { recursive: true, force: true }));

let count = 0;
/**
 * A rejection comes back as its message instead of failing the test. The target lies one level
 * below the numbered folder, so a name that climbs out by one step still lands inside the
 * temporary root.
 */
async function extract(archive: Buffer) {
  const folder = join(root, String(count++), "bundle");
  const error = await unzip(archive, folder).then(
    () => "",
    (reason: Error) => reason.message,
  );
  return { folder, error };
}
const page = { name: "index.html", content: "<p>OVK</p>" };
const one = packZip([page]);

it("writes every file into its place", async () => {
  const { folder, error } = await extract(
    packZip([
      page,
      { name: "leer/", content: "" },
      { name: "a/b/Привет.txt", content: "да ".repeat(500), method: 8 },
      { name: "a/plain.bin", content: Uint8Array.of(0, 255, 10), method: 0 },
      { name: "../bundle/back.txt", content: "inside after all" },
    ]),
  );
  expect(error).toBe("");
  expect(readdirSync(folder, { recursive: true }).sort()).toEqual(
    ["a", "a/b", "a/b/Привет.txt", "a/plain.bin", "back.txt", "index.html", "leer"].sort(),
  );
  expect(readFileSync(join(folder, "a/b/Привет.txt"), "utf8")).toBe("да ".repeat(500));
  expect([...readFileSync(join(folder, "a/plain.bin"))]).toEqual([0, 255, 10]);
});

it("reads past the longest comment", async () => {
  // The comment's length is a 16-bit number, so 65,535 is the farthest that the end record can lie
  // from the archive's end.
  expect((await extract(packZip([page], "x".repeat(65_535)))).error).toBe("");
});

/** The archive with another number at a place counted from its end record, or from its one directory entry. */
function patch(from: "end" | "entry", offset: number, value: number, bytes: number): Buffer {
  // `Buffer.from` copies the bytes of a buffer, so `one` stays whole for the other cases.
  const archive = Buffer.from(one);
  const end = archive.length - 22;
  // The end record holds the directory's offset at 16, and the only entry begins there.
  // `patch("entry", 20, 99_999, 4)` thus overwrites the entry's compressed size.
  archive.writeUIntLE(value, (from === "end" ? end : archive.readUInt32LE(end + 16)) + offset, bytes);
  return archive;
}

it.each<[string, Buffer, string | RegExp]>([
  ["nothing", Buffer.alloc(0), "не zip"],
  ["another file", Buffer.from("<!doctype html>".repeat(9)), "не zip"],
  ["a start without its end", one.subarray(0, -30), "не zip"],
  ["a directory elsewhere", patch("end", 16, 0, 4), "битый каталог zip"],
  ["a directory outside", patch("end", 16, 0xfffffff0, 4), "битый каталог zip"],
  ["more entries than there are", patch("end", 10, 2, 2), "битый каталог zip"],
  ["content longer than the archive", patch("entry", 20, 99_999, 4), "битый каталог zip"],
  ["a file outside", patch("entry", 42, 99_999, 4), "битый каталог zip"],
  ["another compression", packZip([{ ...page, method: 12 }]), "сжатие 12"],
  ["no name", packZip([{ ...page, name: "" }]), "путь вне каталога: "],
  ["a climbing name", packZip([{ ...page, name: "a/../../out.txt" }]), "путь вне каталога: a/../../out.txt"],
  [
    "a folder of a like name",
    packZip([{ ...page, name: "../bundle2/x" }]),
    "путь вне каталога: ../bundle2/x",
  ],
])("refuses %s", async (_, archive, text) => {
  const { folder, error } = await extract(archive);
  expect(error).toBe(text);
  expect(existsSync(join(folder, "../out.txt"))).toBe(false);
});
