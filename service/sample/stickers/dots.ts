/*
 * Builds the round letter-sized faces by crossing six coats with ten moods. The coats run on the
 * outside and the moods on the inside, so a pair sits at coat * 10 + mood among the 60 entries,
 * all made once as the module loads. Each pair gets a bodiless Creature that tells face() where
 * eyes, cheeks and mouth go, while the mood's own stretch and turn move the whole ball.
 */
import type { Creature } from "./creatures";
import { type Face, face } from "./faces";
import { type Drawing, group, keys, type Moving, oval, type Point, swing } from "./lottie";

/** Round faces that can be read at the size of a letter. */
interface Mood extends Face {
  emoji: string;
  stretch: Moving<Point>;
  /**
   * Can be a fixed tilt as well as a motion: 😴 leans by a steady 6 degrees, and a mood without it
   * gets 0.
   */
  turn?: Moving<number>;
}

const COATS: ReadonlyArray<readonly [light: string, deep: string, line: string]> = [
  ["#ffe27a", "#ffb72e", "#b06a00"],
  ["#ff9d8f", "#f4574f", "#9c1f2b"],
  ["#8fd3ff", "#3f97f0", "#1a4f99"],
  ["#b4ec84", "#53b94e", "#1f6a2e"],
  ["#d3b8ff", "#8f66ea", "#4b2a9c"],
  ["#ffbfe0", "#f0689f", "#96285c"],
];

/**
 * Widest and flattest at 0.25 and 0.75, so one dip a second in the two-second loop.
 */
const BOB = swing<Point>([1, 1], [1.04, 0.95], 2);
const MOODS: readonly Mood[] = [
  { emoji: "🙂", eyes: "open", mouth: "smile", stretch: BOB, turn: swing(-5, 5) },
  { emoji: "😊", eyes: "happy", mouth: "grin", stretch: BOB, turn: swing(-8, 8), blush: 1 },
  {
    emoji: "😂",
    eyes: "squeezed",
    mouth: "laugh",
    stretch: swing<Point>([1, 0.94], [1.02, 1.02], 4),
    turn: swing(-6, 6, 2),
  },
  { emoji: "😍", eyes: "heart", mouth: "grin", stretch: BOB, blush: 1 },
  { emoji: "🥺", eyes: "wet", mouth: "wobble", brows: -20, stretch: swing<Point>([1, 0.98], [1.02, 0.95]) },
  { emoji: "😠", eyes: "open", mouth: "frown", brows: 24, stretch: BOB, turn: swing(-3, 3, 6) },
  {
    emoji: "😮",
    eyes: "wide",
    mouth: "gasp",
    stretch: keys<Point>([0, [1, 1]], [0.12, [1.06, 0.9]], [0.24, [0.94, 1.05]], [0.4, [1, 1]], [1, [1, 1]]),
  },
  { emoji: "😴", eyes: "shut", mouth: "snooze", stretch: swing<Point>([0.98, 0.95], [1.03, 1.02]), turn: 6 },
  {
    emoji: "😒",
    eyes: "tired",
    mouth: "flat",
    stretch: swing<Point>([1, 1], [1.01, 0.97]),
    turn: keys<number>([0, 0], [0.3, -8], [0.8, -8], [1, 0]),
  },
  { emoji: "🤩", eyes: "star", mouth: "laugh", stretch: BOB, turn: swing(-6, 6, 2), blush: 1 },
];

/** Every mood in every colour, a colour after the other. */
export const DOTS: ReadonlyArray<{ emoji: string; drawing: Drawing }> = COATS.flatMap(([light, deep, line]) =>
  MOODS.map(({ stretch, turn = 0, ...mood }) => {
    const dot: Creature = {
      coat: [light, deep],
      belly: light,
      line,
      warm: "#ff5a6e",
      eyes: { apart: 84, y: 212, size: 2.3 },
      mouthY: 326,
      mouthSize: 2.5,
      cheeksY: 296,
      ears: () => [],
    };
    // Being round, it takes start as its centre and the distance to end, about 434 units, as its
    // radius; the light spot sits up and left of the middle.
    const ground = {
      from: light,
      to: deep,
      start: [200, 130] as Point,
      end: [256, 560] as Point,
      isRound: true,
    };
    // The ball's outline runs down to y 482, so squashing around y 486 keeps it on the ground,
    // while the inner group rolls it about its own centre.
    const parts = [
      group(
        { pivot: [256, 486], size: stretch },
        group(
          { pivot: [256, 256], turn },
          { path: oval(256, 256, 226), fill: ground, line, width: 14 },
          { path: "M120 156C142 112 180 84 222 74", line: "#ffffff88", width: 20 },
          ...face(dot, mood),
        ),
      ),
    ];
    return { emoji: mood.emoji, drawing: { side: 512, seconds: 2, parts } };
  }),
);
