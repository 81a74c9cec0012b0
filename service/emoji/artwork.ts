import { closeSync, openSync, readFileSync, readSync } from "node:fs";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import { assemble, LATER } from "./later";

/**
 * One file with every picture of the set. It is searched once for the place of each; then only pieces of it are read.
 */
const SPRITES = join(
  dirname(createRequire(import.meta.url).resolve("@svgmoji/noto/package.json")),
  "sprites/all.svg",
);
const PIECE = /<svg [^>]*\bid="([0-9A-F]{4,}(?:-[0-9A-F]{4,})*)"[^>]*>/g;
const TONE = /_1f3f[b-f]/g;

interface Place {
  start: number;
  end: number;
}
let places: Map<string, Place> | undefined;

const bare = (code: string): string => code.replaceAll("_fe0f", "");

/** Latin letters are one byte each, and the pictures hold no others. */
function findPlaces(): Map<string, Place> {
  const sprites = readFileSync(SPRITES, "latin1");
  const found = [...sprites.matchAll(PIECE)];
  return new Map(
    found.map(({ 1: id, index: start }, i) => {
      const end = found[i + 1]?.index ?? sprites.lastIndexOf("</svg>");
      const code = id!
        .split("-")
        .map((point) => Number.parseInt(point, 16).toString(16))
        .join("_");
      return [bare(code), { start, end }];
    }),
  );
}

/** The picture of an emoji, in its own colour where the set has no other; null for emoji that came later. */
function readPiece(code: string): string | null {
  places ??= findPlaces();
  const place = places.get(bare(code)) ?? places.get(bare(code).replace(TONE, ""));
  if (!place) return null;
  const piece = Buffer.alloc(place.end - place.start);
  const file = openSync(SPRITES, "r");
  try {
    readSync(file, piece, 0, piece.length, place.start);
  } finally {
    closeSync(file);
  }
  // the file declares this name once for all
  return piece.toString().replace("<svg ", '<svg xmlns:xlink="http://www.w3.org/1999/xlink" ');
}

/** Drawn by the reader's own system. */
function writeEmoji(points: readonly number[]): string {
  const style = "font:104px 'Noto Color Emoji','Apple Color Emoji','Segoe UI Emoji',sans-serif";
  const text = `<text x="64" y="66" text-anchor="middle" dominant-baseline="central" style="${style}">`;
  const letters = points.map((point) => `&#${point};`).join("");
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128">${text}${letters}</text></svg>`;
}

/** The emoji with this code ("1f44d_1f3fb") as an SVG document; null when the code names no characters. */
export function drawEmoji(code: string): string | null {
  const points = code.split("_").map((point) => Number.parseInt(point, 16));
  if (points.some((point) => !(point > 0x20 && point <= 0x10ffff))) return null;
  const later = LATER[code.replace(TONE, "")];
  return readPiece(code) ?? (later ? assemble(later, readPiece) : writeEmoji(points));
}
