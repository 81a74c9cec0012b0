/** Half their own size: sharp on every screen. */
export const TILE_SIZE = 128;
const DEEPEST_ZOOM = 19;
/** The map ends here. */
const LAST_LATITUDE = 85.05;

/** Where a point lies on the map of the whole world, in pixels. */
export function projectToWorld(lat: number, lng: number, zoom: number): { x: number; y: number } {
  const world = TILE_SIZE * 2 ** zoom;
  const latitude = Math.min(LAST_LATITUDE, Math.max(-LAST_LATITUDE, lat));
  const sine = Math.sin((latitude * Math.PI) / 180);
  return {
    x: ((lng + 180) / 360) * world,
    y: (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * world,
  };
}

export interface MapView {
  lat: number;
  lng: number;
  /** Pixels. */
  width: number;
  height: number;
  zoom: number;
}

export interface Tile {
  /** The way to its picture on the web host. */
  path: string;
  left: number;
  top: number;
}

/** What covers a view with its point in the middle. The world goes on at its sides, and ends above and below. */
export function tilesFor({ lat, lng, width, height, zoom }: MapView): Tile[] {
  if (![lat, lng].every(Number.isFinite)) return [];
  const depth = Math.min(DEEPEST_ZOOM, zoom + 1);
  const count = 2 ** depth;
  const middle = projectToWorld(lat, lng, depth);
  const [left, top] = [middle.x - width / 2, middle.y - height / 2];
  const tiles: Tile[] = [];
  for (let row = Math.floor(top / TILE_SIZE); row <= Math.floor((top + height) / TILE_SIZE); row++) {
    if (row < 0 || row >= count) continue;
    for (
      let column = Math.floor(left / TILE_SIZE);
      column <= Math.floor((left + width) / TILE_SIZE);
      column++
    ) {
      const wrapped = ((column % count) + count) % count;
      tiles.push({
        path: `/tiles/${depth}/${wrapped}/${row}.png`,
        left: column * TILE_SIZE - left,
        top: row * TILE_SIZE - top,
      });
    }
  }
  return tiles;
}
