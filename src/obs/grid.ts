interface Rect {
  x: number;
  y: number;
  width: number;
  height: number;
}

const ASPECT = 16 / 9;

/** The largest tile that fits a cell. */
function tileIn(width: number, height: number): { width: number; height: number } {
  return width / height > ASPECT ? { width: height * ASPECT, height } : { width, height: width / ASPECT };
}

/** Places `n` tiles, as large as they can be; they touch each other, and each row stands in the middle. */
export function grid(n: number, width: number, height: number): Rect[] {
  let best = { columns: 1, width: 0, height: 0 };
  for (let columns = 1; columns <= n; columns++) {
    const tile = tileIn(width / columns, height / Math.ceil(n / columns));
    // of equals the wider one: two people sit side by side
    if (tile.width * tile.height >= best.width * best.height - 1) best = { columns, ...tile };
  }
  const { columns, ...tile } = best;
  const rows = Math.ceil(n / columns);
  const top = (height - rows * tile.height) / 2;
  return Array.from({ length: n }, (_, at) => {
    const row = Math.floor(at / columns);
    const inRow = row === rows - 1 ? n - columns * row : columns;
    const left = (width - inRow * tile.width) / 2;
    return { x: left + (at % columns) * tile.width, y: top + row * tile.height, ...tile };
  });
}
