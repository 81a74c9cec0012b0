import type { PictureSize } from "./pictures";

/** Gives a piece of the file; less at its end. */
export type Read = (from: number, length: number) => Buffer;

/** Width and height of a video as shown, from the header alone; null when it says nothing, or something else. */
export function videoSizeOf(read: Read, size: number, type: string): PictureSize | null {
  try {
    return type === "video/webm" ? webmSize(read(0, 1024 * 1024)) : mp4Size(read, size);
  } catch {
    return null; // a header cut short
  }
}

interface Part {
  name: string;
  from: number;
  to: number;
}

// --- WebM: elements of an id, a length and their content

const SEGMENT = "18538067";
const TRACKS = "1654ae6b";
const TRACK = "ae";
const VIDEO = "e0";
const WIDTH = "b0";
const HEIGHT = "ba";

/** The leading zero bits of its first byte say how long a number is. */
const bytesOf = (first: number): number => Math.clz32(first) - 23;

function elementsOf(file: Buffer, { from, to }: Pick<Part, "from" | "to">): Part[] {
  const elements: Part[] = [];
  for (let at = from; at < to; ) {
    const idEnd = at + bytesOf(file.readUInt8(at));
    const lengthBytes = bytesOf(file.readUInt8(idEnd));
    if (lengthBytes > 8) break;
    const start = idEnd + lengthBytes;
    let length = file.readUInt8(idEnd) & (0xff >> lengthBytes);
    let isOpen = length === 0xff >> lengthBytes;
    for (let i = idEnd + 1; i < start; i++) {
      const byte = file.readUInt8(i);
      length = length * 256 + byte;
      isOpen &&= byte === 0xff;
    }
    // a recorder that is cut off never learns how long it was
    const end = isOpen ? to : Math.min(to, start + length);
    elements.push({ name: file.toString("hex", at, idEnd), from: start, to: end });
    at = end;
  }
  return elements;
}

function webmSize(file: Buffer): PictureSize | null {
  let found: Part[] = [{ name: "", from: 0, to: file.length }];
  for (const wanted of [SEGMENT, TRACKS, TRACK, VIDEO]) {
    found = found.flatMap((part) => elementsOf(file, part)).filter(({ name }) => name === wanted);
  }
  const fields = found[0] ? elementsOf(file, found[0]) : [];
  const read = (wanted: string) => {
    const field = fields.find(({ name }) => name === wanted);
    return field ? file.readUIntBE(field.from, field.to - field.from) : 0;
  };
  const size = { width: read(WIDTH), height: read(HEIGHT) };
  return size.width > 0 && size.height > 0 ? size : null;
}

// --- MP4: boxes of a length, a name and their content, in any order

function boxesOf(read: Read, { from, to }: Pick<Part, "from" | "to">): Part[] {
  const boxes: Part[] = [];
  for (let at = from; at + 8 <= to; ) {
    const head = read(at, 16);
    const short = head.readUInt32BE(0);
    const isLong = short === 1;
    const length = short === 0 ? to - at : isLong ? Number(head.readBigUInt64BE(8)) : short;
    if (length < 8) break;
    boxes.push({
      name: head.toString("latin1", 4, 8),
      from: at + (isLong ? 16 : 8),
      to: Math.min(to, at + length),
    });
    at += length;
  }
  return boxes;
}

function mp4Size(read: Read, size: number): PictureSize | null {
  let found: Part[] = [{ name: "", from: 0, to: size }];
  for (const wanted of ["moov", "trak", "tkhd"]) {
    found = found.flatMap((part) => boxesOf(read, part)).filter(({ name }) => name === wanted);
  }
  for (const { to } of found) {
    // a track's header ends with how the picture is turned and its size, all in parts of 65,536
    const end = read(to - 44, 44);
    const [width, height] = [end.readUInt32BE(36) >>> 16, end.readUInt32BE(40) >>> 16];
    if (width === 0 || height === 0) continue; // the sound
    const isTurned = end.readInt32BE(0) === 0 && end.readInt32BE(4) !== 0;
    return isTurned ? { width: height, height: width } : { width, height };
  }
  return null;
}
