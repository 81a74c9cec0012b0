/*
 * Draws emoji-sized pictures out of paths, each in a square of its own. The heart is borrowed from
 * the props and enlarged, and the clover is one leaf turned four times onto the diagonals. Only
 * wink moves: its right eye is squeezed to a fifth of its height while it widens a little.
 */
import { type Drawing, group, oval, type Part, type Point, swing } from "./lottie";
import { heart } from "./props";

/**
 * Paths count from 0 to 128 with the middle at 64. The face of wink reaches 64 + 50 + 4.5 = 118.5,
 * half its line included, and so stays inside.
 */
const sign = (...parts: Part[]): Drawing => ({ side: 128, seconds: 2, parts });
/**
 * The sole colour in stroke and wink.
 */
const BLACK = "#000000";

/** Custom emoji that are small pictures, or lines that take the colour of the text. */
export const signs = {
  heart: sign(group({ at: [64, 76], size: [1.9, 1.9] }, heart(1))),
  flame: sign(
    {
      path: "M64 8C70 30 104 44 104 80C104 106 86 120 64 120C42 120 24 106 24 80C24 62 36 52 42 38C46 46 50 50 54 50C52 36 56 20 64 8Z",
      fill: { from: "#ffb52e", to: "#f2403c", start: [64, 110], end: [64, 10] },
      line: "#b5261f",
      width: 5,
    },
    {
      path: "M66 64C72 76 84 82 84 96C84 108 76 114 64 114C52 114 44 106 44 96C44 82 62 78 66 64Z",
      fill: "#ffe27a",
    },
  ),
  clover: sign(
    { path: "M64 66C68 84 74 100 88 116", line: "#2f7d3b", width: 8 },
    ...[0, 90, 180, 270].map((turn) =>
      group(
        { at: [64, 56], turn: turn + 45 },
        {
          path: "M0 0C-18 -8 -32 -22 -26 -36C-20 -48 -4 -46 0 -36C4 -46 20 -48 26 -36C32 -22 18 -8 0 0Z",
          fill: "#5cc25a",
          line: "#2f7d3b",
          width: 5,
        },
      ),
    ),
  ),
  stroke: sign(
    {
      path: "M64 14C68 44 78 56 114 64C78 72 68 84 64 114C60 84 50 72 14 64C50 56 60 44 64 14Z",
      line: BLACK,
      width: 9,
    },
    { path: "M104 14L104 30M96 22L112 22", line: BLACK, width: 7 },
  ),
  wink: sign(
    { path: oval(64, 64, 50), line: BLACK, width: 9 },
    { path: "M34 56C38 46 50 46 54 56", line: BLACK, width: 8 },
    group(
      { at: [84, 54], size: swing<Point>([1, 1], [1.2, 0.2], 2) },
      { path: oval(0, 0, 6, 8), fill: BLACK },
    ),
    { path: "M42 78C50 92 78 92 86 78", line: BLACK, width: 8 },
  ),
} satisfies Record<string, Drawing>;
