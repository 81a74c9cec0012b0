/*
 * Checks which tiles cover a view and where they lie, with the edges of the world and bad input.
 */
import { expect, it } from "vitest";
import { projectToWorld, tilesFor } from "./tiles";

const view = { lat: 0, lng: 0, width: 240, height: 150, zoom: 15 };
/**
 * A path splits into "", "tiles", depth, column and row; the set drops repeats from other rows.
 */
const columns = (tiles: ReturnType<typeof tilesFor>) => [
  ...new Set(tiles.map(({ path }) => path.split("/")[3])),
];

it("lays tiles side by side around the point", () => {
  // The point is a corner of four tiles: 120 - 128 gives -8, and 75 - 128 gives -53.
  const tiles = tilesFor(view);
  expect(tiles.map(({ path, left, top }) => [path, left, top])).toEqual([
    ["/tiles/16/32767/32767.png", -8, -53],
    ["/tiles/16/32768/32767.png", 120, -53],
    ["/tiles/16/32767/32768.png", -8, 75],
    ["/tiles/16/32768/32768.png", 120, 75],
  ]);
});

it("goes on round the world, and ends at its poles", () => {
  // Eight columns at depth 3: column 8 wraps to 0, and below, -1 to 7.
  expect(columns(tilesFor({ ...view, lng: 180, zoom: 2 }))).toEqual(["7", "0"]);
  expect(columns(tilesFor({ ...view, lng: -180, zoom: 2 }))).toEqual(["7", "0"]);
  expect(tilesFor({ ...view, lat: 90, zoom: 2 }).map(({ path }) => path)).toEqual([
    "/tiles/3/3/0.png",
    "/tiles/3/4/0.png",
  ]);
  expect(projectToWorld(90, 0, 3)).toEqual(projectToWorld(85.05, 0, 3));
});

it("asks for nothing deeper than there is, and for nothing at no place at all", () => {
  // 19 + 1 is held at 19.
  expect(tilesFor({ ...view, zoom: 19 })[0]?.path).toMatch(/^\/tiles\/19\//);
  expect(tilesFor({ ...view, lat: Number.NaN })).toEqual([]);
});
