import { createHash } from "node:crypto";
import { crc32, deflateSync } from "node:zlib";

export interface PictureSize {
  width: number;
  height: number;
}

/** What the first bytes of a file say it is; never what its name or its sender claim. */
export function mediaTypeOf(head: Buffer): string {
  const ascii = head.toString("latin1", 0, 32);
  if (ascii.startsWith("\x89PNG\r\n\x1a\n")) return "image/png";
  if (head[0] === 0xff && head[1] === 0xd8 && head[2] === 0xff) return "image/jpeg";
  if (/^GIF8[79]a/.test(ascii)) return "image/gif";
  if (ascii.startsWith("RIFF") && ascii.slice(8, 12) === "WEBP") return "image/webp";
  if (ascii.startsWith("RIFF") && ascii.slice(8, 12) === "WAVE") return "audio/wav";
  if (ascii.slice(4, 8) === "ftyp") return isoTypeOf(ascii.slice(8, 12), head);
  if (ascii.startsWith("\x1a\x45\xdf\xa3")) return hasVideoTrack(head) ? "video/webm" : "audio/webm";
  if (ascii.startsWith("OggS")) return "audio/ogg";
  if (ascii.startsWith("fLaC")) return "audio/flac";
  if (ascii.startsWith("ID3") || isMpegAudio(head)) return "audio/mpeg";
  if (ascii.startsWith("caff")) return "audio/x-caf";
  if (head[0] === 0xff && ((head[1] ?? 0) & 0xf6) === 0xf0) return "audio/aac";
  if (ascii.startsWith("%PDF-")) return "application/pdf";
  if (ascii.startsWith("PK\x03\x04")) return "application/zip";
  const text = head.toString("utf8", 0, 1024).trimStart();
  if (/^(<\?xml[^>]*>\s*)?(<!--[\s\S]*?-->\s*)?<svg[\s>]/.test(text)) return "image/svg+xml";
  if (text.startsWith("{") && /"(v|fr|layers)"\s*:/.test(text)) return "application/json";
  return head.subarray(0, 1024).includes(0) ? "application/octet-stream" : "text/plain; charset=utf-8";
}

function isoTypeOf(brand: string, head: Buffer): string {
  if (brand === "qt  ") return "video/quicktime";
  if (/^(avif|avis)$/.test(brand)) return "image/avif";
  if (/^(heic|heix|mif1|msf1)$/.test(brand)) return "image/heic";
  // many programs label sound files as video: the kinds of tracks in the file decide
  const isSound = /^M4[AB] $/.test(brand) || (head.includes("soun") && !head.includes("vide"));
  return isSound ? "audio/mp4" : "video/mp4";
}

/** A recorder writes the codec's name into the first track entry. */
function hasVideoTrack(head: Buffer): boolean {
  return /V_(VP|AV|MPEG)/.test(head.toString("latin1"));
}

function isMpegAudio(head: Buffer): boolean {
  // eleven set bits, then no reserved version or layer
  const second = head[1] ?? 0;
  return head[0] === 0xff && (second & 0xe0) === 0xe0 && (second & 0x18) !== 0x08 && (second & 0x06) !== 0;
}

/** Width and height as shown, from the header alone; null for anything but these four formats. */
export function pictureSizeOf(head: Buffer): PictureSize | null {
  try {
    switch (mediaTypeOf(head)) {
      case "image/png":
        return { width: head.readUInt32BE(16), height: head.readUInt32BE(20) };
      case "image/gif":
        return { width: head.readUInt16LE(6), height: head.readUInt16LE(8) };
      case "image/webp":
        return webpSize(head);
      case "image/jpeg":
        return jpegSize(head);
      default:
        return null;
    }
  } catch {
    return null; // a header cut short
  }
}

function webpSize(head: Buffer): PictureSize | null {
  const chunk = head.toString("latin1", 12, 16);
  if (chunk === "VP8X") return { width: head.readUIntLE(24, 3) + 1, height: head.readUIntLE(27, 3) + 1 };
  if (chunk === "VP8 ") {
    return { width: head.readUInt16LE(26) & 0x3fff, height: head.readUInt16LE(28) & 0x3fff };
  }
  if (chunk !== "VP8L") return null;
  const bits = head.readUInt32LE(21);
  return { width: (bits & 0x3fff) + 1, height: ((bits >>> 14) & 0x3fff) + 1 };
}

function jpegSize(head: Buffer): PictureSize | null {
  let isTurned = false;
  for (let at = 2; ; ) {
    while (head[at] === 0xff && head[at + 1] === 0xff) at++; // fill bytes
    if (head[at] !== 0xff) return null;
    const marker = head.readUInt8(at + 1);
    const length = head.readUInt16BE(at + 2);
    if (marker === 0xe1) isTurned ||= isExifTurned(head.subarray(at + 4, at + 2 + length));
    const isFrame = marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker);
    if (isFrame) return frameSize(head, at, isTurned);
    at += 2 + length;
  }
}

function frameSize(head: Buffer, at: number, isTurned: boolean): PictureSize {
  const height = head.readUInt16BE(at + 5);
  const width = head.readUInt16BE(at + 7);
  return isTurned ? { width: height, height: width } : { width, height };
}

/** Phones store upright pictures lying on their side, with a note to turn them. */
function isExifTurned(block: Buffer): boolean {
  if (!block.toString("latin1", 0, 6).startsWith("Exif")) return false;
  const tiff = block.subarray(6);
  const isLittle = tiff.toString("latin1", 0, 2) === "II";
  const read16 = (at: number) => (isLittle ? tiff.readUInt16LE(at) : tiff.readUInt16BE(at));
  const directory = isLittle ? tiff.readUInt32LE(4) : tiff.readUInt32BE(4);
  for (let entry = 0; entry < read16(directory); entry++) {
    const at = directory + 2 + entry * 12;
    if (read16(at) === 0x0112) return read16(at + 8) >= 5;
  }
  return false;
}

/**
 * The small picture that stands in while the real one loads: a soft run of two tones in the right shape.
 * The tones follow the content, so that two pictures look different; nothing here decodes a picture.
 */
export function previewOf(head: Buffer, size: PictureSize): string {
  const longest = Math.max(size.width, size.height, 1);
  const width = Math.max(2, Math.round((size.width / longest) * 16));
  const height = Math.max(2, Math.round((size.height / longest) * 16));
  return `data:image/png;base64,${gradientPng(width, height, head).toString("base64")}`;
}

/** A real picture for what would need a video decoder, such as the poster of an animated avatar. */
export function gradientPng(width: number, height: number, seed: Buffer): Buffer {
  const hash = createHash("sha256").update(seed).digest();
  const [from, to] = [0, 3].map((at) => [0, 1, 2].map((i) => 70 + ((hash[at + i] ?? 0) % 130)));
  return drawPng(width, height, (x, y) => {
    const share = (x / width + y / height) / 2;
    return [0, 1, 2].map((i) => (from?.[i] ?? 0) * (1 - share) + (to?.[i] ?? 0) * share);
  });
}

/** Paints a picture point by point; a colour is red, green and blue, 0 to 255 each. */
export function drawPng(
  width: number,
  height: number,
  colourAt: (x: number, y: number) => readonly number[],
): Buffer {
  const rows = Buffer.alloc(height * (1 + width * 3));
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const colour = colourAt(x, y);
      for (let i = 0; i < 3; i++) rows[y * (1 + width * 3) + 1 + x * 3 + i] = Math.round(colour[i] ?? 0);
    }
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2, 0, 0, 0], 8); // 8 bits a channel, red green blue
  return Buffer.concat([
    Buffer.from("\x89PNG\r\n\x1a\n", "latin1"),
    pngChunk("IHDR", header),
    pngChunk("IDAT", deflateSync(rows)),
    pngChunk("IEND", Buffer.alloc(0)),
  ]);
}

function pngChunk(name: string, content: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(name, "latin1"), content]);
  const length = Buffer.alloc(4);
  length.writeUInt32BE(content.length);
  const check = Buffer.alloc(4);
  check.writeUInt32BE(crc32(body));
  return Buffer.concat([length, body, check]);
}
