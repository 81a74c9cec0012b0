/** The pictures of the taskbar's buttons: Windows takes pixels, no drawings. */
import type { TaskbarIcon } from "../host";

export type IconName = "play" | "pause" | "next" | "prev" | "stop";

type Point = readonly [x: number, y: number];
type Shape = (x: number, y: number) => boolean;

const SIZE = 20;
/** Looks at so many points a pixel in each direction: edges become smooth. */
const SAMPLES = 4;

const rectangle =
  (left: number, right: number, top: number, bottom: number): Shape =>
  (x, y) =>
    x >= left && x <= right && y >= top && y <= bottom;

/** The corners may run either way round. */
const triangle = (a: Point, b: Point, c: Point): Shape => {
  // The sign tells on which side of the edge from a to b the point lies; zero means on it.
  const side = ([ax, ay]: Point, [bx, by]: Point, x: number, y: number) =>
    (bx - ax) * (y - ay) - (by - ay) * (x - ax);
  return (x, y) => {
    const sides = [side(a, b, x, y), side(b, c, x, y), side(c, a, x, y)];
    // Corners given the other way round flip all three signs, so either sign will do if they
    // agree. Points on an edge count as inside.
    return sides.every((value) => value >= 0) || sides.every((value) => value <= 0);
  };
};

const SHAPES: Record<IconName, Shape[]> = {
  play: [triangle([6, 4], [6, 16], [16, 10])],
  pause: [rectangle(5, 8.5, 4, 16), rectangle(11.5, 15, 4, 16)],
  next: [triangle([4, 4], [4, 16], [13, 10]), rectangle(13.5, 16, 4, 16)],
  prev: [triangle([16, 4], [16, 16], [7, 10]), rectangle(4, 6.5, 4, 16)],
  stop: [rectangle(5, 15, 5, 15)],
};

function draw(name: IconName): TaskbarIcon {
  // Every byte starts at 255, which is white; below, only each pixel's fourth byte, its opacity,
  // is replaced.
  const pixels = new Uint8Array(SIZE * SIZE * 4).fill(255);
  for (let y = 0; y < SIZE; y++) {
    for (let x = 0; x < SIZE; x++) {
      let hits = 0;
      for (let sample = 0; sample < SAMPLES ** 2; sample++) {
        // Samples sit in the middle of their cells: pixel 6 is looked at in 6.125, 6.375, 6.625
        // and 6.875.
        const px = x + ((sample % SAMPLES) + 0.5) / SAMPLES;
        const py = y + (Math.floor(sample / SAMPLES) + 0.5) / SAMPLES;
        if (SHAPES[name].some((holds) => holds(px, py))) hits++;
      }
      // With 12 of 16 points inside, 191.25 becomes 191.
      pixels[(y * SIZE + x) * 4 + 3] = Math.round((255 * hits) / SAMPLES ** 2);
    }
  }
  return { size: SIZE, pixels };
}

const drawn = new Map<IconName, TaskbarIcon>();

export function taskbarIcon(name: IconName): TaskbarIcon {
  const icon = drawn.get(name) ?? draw(name);
  // Later callers get this same object, so its pixels must not be written to.
  drawn.set(name, icon);
  return icon;
}
