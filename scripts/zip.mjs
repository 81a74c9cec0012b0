/** Writes simple ZIP archives, which every reader of client bundles understands. */
import { crc32, deflateRawSync } from "node:zlib";

/**
 * @typedef {{
 *   name: string,
 *   content: Uint8Array | string,
 *   method?: number, // another number than 0 (stored) and 8 (deflated) is only written down
 * }} ZipEntry
 */

const STORED = 0;
const DEFLATED = 8;
const VERSION = 20;
/** Names are UTF-8. */
const FLAGS = 0x0800;
/** A fixed time, so that the same files always give the same archive. */
const TIME = 0;
const DATE = ((2020 - 1980) << 9) | (1 << 5) | 1;

/** @param {ZipEntry[]} entries @param {string} [comment] @returns {Buffer} */
export function packZip(entries, comment = "") {
  /** @type {Buffer[]} */
  const files = [];
  /** @type {Buffer[]} */
  const directory = [];
  let at = 0;
  for (const { name: text, content: given, method = DEFLATED } of entries) {
    const name = Buffer.from(text);
    const content = Buffer.from(given);
    const packed = method === STORED ? content : deflateRawSync(content);

    // what both records hold, in the same order
    const facts = Buffer.alloc(26);
    facts.writeUInt16LE(VERSION, 0);
    facts.writeUInt16LE(FLAGS, 2);
    facts.writeUInt16LE(method, 4);
    facts.writeUInt16LE(TIME, 6);
    facts.writeUInt16LE(DATE, 8);
    facts.writeUInt32LE(crc32(content), 10);
    facts.writeUInt32LE(packed.length, 14);
    facts.writeUInt32LE(content.length, 18);
    facts.writeUInt16LE(name.length, 22);

    const local = Buffer.concat([Buffer.from("PK\x03\x04"), facts, name, packed]);
    const rest = Buffer.alloc(14); // comment, disk and attributes stay empty
    rest.writeUInt32LE(at, 10);
    directory.push(Buffer.from("PK\x01\x02"), Buffer.from([VERSION, 0]), facts, rest, name);
    files.push(local);
    at += local.length;
  }
  const index = Buffer.concat(directory);
  const note = Buffer.from(comment);
  const end = Buffer.alloc(22);
  end.write("PK\x05\x06", "latin1");
  end.writeUInt16LE(entries.length, 8);
  end.writeUInt16LE(entries.length, 10);
  end.writeUInt32LE(index.length, 12);
  end.writeUInt32LE(at, 16);
  end.writeUInt16LE(note.length, 20);
  return Buffer.concat([...files, index, end, note]);
}
