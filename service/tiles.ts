import type { IncomingMessage, ServerResponse } from "node:http";
import { drawPng } from "./pictures";

const DEEPEST_ZOOM = 19;
const TILE = 256;
/** Size of one dot of a digit, which has 3 by 5. */
const DOT = 8;
const LINE_HEIGHT = 7 * DOT;

const DIGITS = [
  "111101101101111",
  "010110010010111",
  "111001111100111",
  "111001111001111",
  "101101111001001",
  "111100111001111",
  "111100111101111",
  "111001001001001",
  "111101111101111",
  "111101111001111",
];

const INK = [92, 104, 112];
const BORDER = [196, 202, 200];
/** Neighbours differ, so that a gap or a tile in the wrong place is seen. */
const GROUND = [
  [238, 240, 232],
  [226, 234, 228],
];

function isInk(lines: readonly string[], x: number, y: number): boolean {
  const top = (TILE - lines.length * LINE_HEIGHT + 2 * DOT) / 2;
  const line = lines[Math.floor((y - top) / LINE_HEIGHT)] ?? "";
  const row = Math.floor(((y - top) % LINE_HEIGHT) / DOT);
  const left = (TILE - (line.length * 4 - 1) * DOT) / 2;
  const column = Math.floor((x - left) / DOT);
  const digit = DIGITS[Number(line[Math.floor(column / 4)])];
  return column >= 0 && column % 4 < 3 && row < 5 && digit?.[row * 3 + (column % 4)] === "1";
}

/** A map's tile that shows its own numbers, one below the other: zoom, column, row. */
function drawTile(zoom: number, column: number, row: number): Buffer {
  const lines = [zoom, column, row].map(String);
  const ground = GROUND[(column + row) % 2] ?? INK;
  return drawPng(TILE, TILE, (x, y) => {
    if (x === 0 || y === 0) return BORDER;
    return isInk(lines, x, y) ? INK : ground;
  });
}

/** Answers `/tiles/<zoom>/<column>/<row>.png` in place of the service's map; false for every other address. */
export function answerTile(request: IncomingMessage, response: ServerResponse): boolean {
  const path = (request.url ?? "").replace(/[?#].*$/, "");
  if (!path.startsWith("/tiles/")) return false;
  const numbers = /^\/tiles\/(\d{1,2})\/(\d{1,6})\/(\d{1,6})\.png$/.exec(path)?.slice(1).map(Number);
  const [zoom = DEEPEST_ZOOM + 1, column = 0, row = 0] = numbers ?? [];
  if (zoom > DEEPEST_ZOOM || Math.max(column, row) >= 2 ** zoom) {
    response.writeHead(404, { "Content-Type": "text/plain" }).end("No such tile");
    return true;
  }
  const tile = drawTile(zoom, column, row);
  response.writeHead(200, {
    "Content-Type": "image/png",
    "Content-Length": tile.length,
    "Cache-Control": "public, max-age=86400",
  });
  response.end(request.method === "HEAD" ? undefined : tile);
  return true;
}
