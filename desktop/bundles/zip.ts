/*
 * Unpacks a ZIP archive held in memory into a folder. `unzip` takes entries one by one from
 * `readEntries`, which finds the end record, walks the directory it points to and cuts out each
 * file's bytes. As the walk is lazy, the files before a broken entry are already written when the
 * error comes.
 */
import { mkdir, writeFile } from "node:fs/promises";
import { dirname, join, resolve, sep } from "node:path";
import { promisify } from "node:util";
import { inflateRaw } from "node:zlib";

const inflate = promisify(inflateRaw);

const END_SIGNATURE = 0x06054b50;
const END_BYTES = 22;
const LONGEST_COMMENT = 0xffff;
const ENTRY_SIGNATURE = 0x02014b50;
const ENTRY_BYTES = 46;
const LOCAL_BYTES = 30;

const STORED = 0;
const DEFLATED = 8;

interface Entry {
  name: string;
  method: number;
  content: Buffer;
}

/** Where the record about the whole archive begins: it comes last, and only a comment may follow it. */
function findEnd(archive: Buffer): number {
  const last = archive.length - END_BYTES;
  // Searches backwards from the last place where the record fits. With fewer than 22 bytes `last`
  // is negative, and the loop doesn't run at all.
  for (let at = last; at >= Math.max(0, last - LONGEST_COMMENT); at--) {
    if (archive.readUInt32LE(at) === END_SIGNATURE) return at;
  }
  throw new Error("не zip");
}

/** `subarray` would quietly give less than was asked for. */
function slice(archive: Buffer, from: number, length: number): Buffer {
  if (from + length > archive.length) throw new Error("битый каталог zip");
  return archive.subarray(from, from + length);
}

function* readEntries(archive: Buffer): Generator<Entry> {
  const end = findEnd(archive);
  const count = archive.readUInt16LE(end + 10);
  let at = archive.readUInt32LE(end + 16);
  for (let index = 0; index < count; index++) {
    const entry = slice(archive, at, ENTRY_BYTES);
    if (entry.readUInt32LE(0) !== ENTRY_SIGNATURE) throw new Error("битый каталог zip");
    const nameLength = entry.readUInt16LE(28);
    const name = slice(archive, at + ENTRY_BYTES, nameLength).toString("utf8");
    const localAt = entry.readUInt32LE(42);
    const local = slice(archive, localAt, LOCAL_BYTES);
    // The local header has its own lengths for name and extra field, which may differ from the
    // directory's. A header at 0 with a name of 10 bytes and no extra field puts the content at
    // 40.
    const contentAt = localAt + LOCAL_BYTES + local.readUInt16LE(26) + local.readUInt16LE(28);
    yield {
      name,
      method: entry.readUInt16LE(10),
      content: slice(archive, contentAt, entry.readUInt32LE(20)),
    };
    at += ENTRY_BYTES + nameLength + entry.readUInt16LE(30) + entry.readUInt16LE(32);
  }
}

/** Writes the files of a ZIP archive into the folder, and nothing outside it. What a failure leaves stays there. */
export async function unzip(archive: Buffer, folder: string): Promise<void> {
  const root = resolve(folder);
  for (const { name, method, content } of readEntries(archive)) {
    const path = join(root, name);
    // `join` has already resolved each `..`. The separator matters: below `/t/bundle` the name
    // `../bundle2/x` becomes `/t/bundle2/x`, which a bare prefix would let through.
    if (!path.startsWith(root + sep)) throw new Error(`путь вне каталога: ${name}`);
    if (name.endsWith("/")) {
      await mkdir(path, { recursive: true });
      continue;
    }
    if (method !== STORED && method !== DEFLATED) throw new Error(`сжатие ${method}`);
    // An archive need not list a folder before the files in it.
    await mkdir(dirname(path), { recursive: true });
    await writeFile(path, method === DEFLATED ? await inflate(content) : content);
  }
}
