/**
 * Where a photo was taken, as cameras and phones write it beside the picture: in a block of numbers that all formats
 * share, and in words.
 */

const GPS_TAG = 0x8825;
const ENTRY_BYTES = 12;
/** Bytes of one value, by the number of its type. */
const TYPE_BYTES = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8];

/** The block's first four bytes, as text: its numbers begin with the small end or with the large one. */
const BLOCK_STARTS = /II\*\0|MM\0\*/g;
/** Coordinates and names of places, each up to the end of its value. */
const PLACE_WORDS = /((?:GPS\w+|:City|:Location|:State|:Country\w*)(?:="|='|>))[^"'<]+/g;
const OLD_NOTES = "Photoshop 3.0";

/** Wipes the coordinates of one block; false when it has none. */
function wipeBlock(bytes: Uint8Array, start: number): boolean {
  const view = new DataView(bytes.buffer, bytes.byteOffset + start, bytes.length - start);
  const isSmallFirst = bytes[start] === 0x49;
  const short = (at: number) => view.getUint16(at, isSmallFirst);
  const long = (at: number) => view.getUint32(at, isSmallFirst);
  const entriesOf = (list: number) =>
    Array.from({ length: short(list) }, (_, index) => list + 2 + index * ENTRY_BYTES);
  const pointer = entriesOf(long(4)).find((entry) => short(entry) === GPS_TAG);
  if (pointer === undefined) return false;
  const list = long(pointer + 8);
  const end = list + 2 + short(list) * ENTRY_BYTES;
  for (const entry of entriesOf(list)) {
    const size = (TYPE_BYTES[short(entry + 2)] ?? 0) * long(entry + 4);
    // longer values lie outside of the entry
    if (size > 4) bytes.fill(0, start + long(entry + 8), start + long(entry + 8) + size);
  }
  bytes.fill(0, start + list, start + end);
  return true;
}

/** The picture without the place where it was taken, byte for byte as long as before; null when it names none. */
export async function withoutPlace(file: File): Promise<File | null> {
  const bytes = new Uint8Array(await file.arrayBuffer());
  // a character a byte for all that is looked for here
  const text = new TextDecoder("latin1").decode(bytes);
  let isFound = text.includes(OLD_NOTES);
  for (const { index } of text.matchAll(BLOCK_STARTS)) {
    try {
      isFound = wipeBlock(bytes, index) || isFound;
    } catch {
      // part of the picture itself that only looked like the start of a block
    }
  }
  for (const { 0: words, 1: name = "", index } of text.matchAll(PLACE_WORDS)) {
    isFound = true;
    bytes.fill(0x20, index + name.length, index + words.length);
  }
  return isFound ? new File([bytes], file.name, { type: file.type, lastModified: file.lastModified }) : null;
}
