/** Where tiles stand: either all alike, or one large and the others in a strip. Whole pixels, from the stage's corner. */
export interface TileRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

const GAP = 8;
/**
 * Limits for the shape of grid tiles, as width over height; the strip has shapes of its own.
 */
const WIDEST = 16 / 9;
const NARROWEST = 9 / 16;

/** Halves upwards. */
const round = (value: number): number => Math.floor(value + 0.5);
const clamp = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));
/**
 * Comes last, so each number is rounded by itself and gaps may differ by a pixel: places 0, 403
 * and 805 with a width of 395 leave gaps of 8 and 7.
 */
const rounded = ({ x, y, w, h }: TileRect): TileRect => ({
  x: round(x),
  y: round(y),
  w: round(w),
  h: round(h),
});

interface Grid {
  columns: number;
  rows: number;
  w: number;
  h: number;
}

/**
 * Shares the space evenly, then cuts the side that is too long for the allowed shapes; at most one
 * side is cut. Gives null when the gaps alone use up the space.
 */
function fitGrid(count: number, columns: number, width: number, height: number): Grid | null {
  const rows = Math.ceil(count / columns);
  const w = (width - GAP * (columns - 1)) / columns;
  const h = (height - GAP * (rows - 1)) / rows;
  if (w <= 0 || h <= 0) return null;
  return { columns, rows, w: Math.min(w, h * WIDEST), h: Math.min(h, w / NARROWEST) };
}

/** As large as they fit; every row stands in the middle. */
export function gridLayout(count: number, width: number, height: number): TileRect[] {
  let best: Grid | null = null;
  for (let columns = 1; columns <= count; columns++) {
    const grid = fitGrid(count, columns, width, height);
    // More columns must win by over one square pixel, so a near tie keeps the fewer columns.
    if (grid && (!best || grid.w * grid.h > best.w * best.h + 1)) best = grid;
  }
  if (!best) return [];
  const { columns, rows, w, h } = best;
  const top = (height - (rows * h + GAP * (rows - 1))) / 2;
  return Array.from({ length: count }, (_, at) => {
    const row = Math.floor(at / columns);
    // The last row may be short: of 5 tiles in 3 columns it holds 2, which on 1200 px start at 201
    // instead of 0.
    const inRow = Math.min(columns, count - row * columns);
    const left = (width - (inRow * w + GAP * (inRow - 1))) / 2;
    return rounded({ x: left + (at % columns) * (w + GAP), y: top + row * (h + GAP), w, h });
  });
}

/** One main tile; the strip stands below it on tall screens, else at its right. */
export function speakerLayout(
  count: number,
  width: number,
  height: number,
): { main: TileRect; strip: TileRect[] } {
  // Without this, an empty strip would still take its room from the main tile.
  if (count === 0) return { main: rounded({ x: 0, y: 0, w: width, h: height }), strip: [] };
  const gaps = GAP * (count - 1);
  // A square stage counts as tall.
  if (width <= 1.05 * height) {
    const h = round(clamp(0.2 * height, 88, 160));
    const wanted = round(0.75 * h);
    // When the tiles don't fit at the wanted width they share what there is, rounded down so that
    // the row can't grow past the edge.
    const w = count * wanted + gaps > width ? Math.floor((width - gaps) / count) : wanted;
    const left = (width - (count * w + gaps)) / 2;
    return {
      main: rounded({ x: 0, y: 0, w: width, h: height - h - GAP }),
      strip: Array.from({ length: count }, (_, at) =>
        rounded({ x: left + at * (w + GAP), y: height - h, w, h }),
      ),
    };
  }
  const w = round(clamp(0.2 * width, 140, 260));
  const wanted = round((w * 9) / 16);
  // 1280 by 720 gives tiles of 256 by 144; four with their gaps need 600 px, so they keep that
  // height.
  const h = count * wanted + gaps > height ? Math.floor((height - gaps) / count) : wanted;
  const top = (height - (count * h + gaps)) / 2;
  return {
    main: rounded({ x: 0, y: 0, w: width - w - GAP, h: height }),
    strip: Array.from({ length: count }, (_, at) => rounded({ x: width - w, y: top + at * (h + GAP), w, h })),
  };
}
