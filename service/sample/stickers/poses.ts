import { arm, both, type Creature, HEAD, skull, TWITCH, torso } from "./creatures";
import { type Face, face, INK } from "./faces";
import { type Drawing, group, keys, type Moving, oval, type Part, type Point, swing } from "./lottie";
import {
  bulb,
  CRY,
  cloud,
  confetti,
  drift,
  drop,
  headphones,
  heart,
  letter,
  mug,
  nightcap,
  note,
  partyHat,
  puff,
  QUESTION,
  spark,
  steam,
  thumb,
  Z,
} from "./props";

/** One thing that every creature can do. */
interface Pose extends Face {
  emoji: string;
  keyword: string;
  seconds: number;
  /** Off the ground, and back. */
  hop?: Moving<Point>;
  /** Around the feet. */
  stretch?: Moving<Point>;
  lean?: Moving<number>;
  nod?: Moving<number>;
  ears?: Moving<number>;
  /** Degrees from hanging down, outwards; above 90 they point up. */
  arms: readonly [left: Moving<number>, right: Moving<number>];
  /** Drawn over the face, as hands are that touch it. */
  handsUp?: boolean;
  hand?: (creature: Creature) => Part;
  onHead?: Part[];
  behind?: Part[];
  /** Moves along with the body. */
  held?: Part[];
  front?: Part[];
}

const BREATH = swing<Point>([1, 1], [1.012, 0.985]);

export const POSES: readonly Pose[] = [
  {
    emoji: "👋",
    keyword: "привет",
    seconds: 2,
    eyes: "open",
    mouth: "grin",
    arms: [
      14,
      keys<number>(
        [0, 128],
        [0.125, 162],
        [0.25, 128],
        [0.375, 162],
        [0.5, 128],
        [0.625, 162],
        [0.75, 128],
        [0.875, 162],
        [1, 128],
      ),
    ],
    nod: swing(-4, 5),
    lean: swing(-2, 2),
    ears: swing(-3, 6, 2),
  },
  {
    emoji: "😂",
    keyword: "ахаха",
    seconds: 2,
    eyes: "squeezed",
    mouth: "laugh",
    arms: [swing(-34, -44, 4), swing(-34, -44, 4)],
    stretch: swing<Point>([1, 1], [1.035, 0.955], 4),
    nod: swing(-5, 5, 2),
    ears: swing(0, 8, 4),
    blush: 1,
    front: [
      drift(0, [148, 190], [40, 250], drop(0.75), [60, 120]),
      drift(0.5, [148, 190], [56, 300], drop(0.6), [60, 130]),
      drift(0.25, [364, 190], [472, 250], drop(0.75), [-60, -120]),
      drift(0.75, [364, 190], [456, 300], drop(0.6), [-60, -130]),
    ],
  },
  {
    emoji: "😍",
    keyword: "люблю",
    seconds: 2.5,
    eyes: "heart",
    mouth: "grin",
    arms: [swing(146, 152), swing(146, 152)],
    nod: swing(-5, 5),
    lean: swing(-3, 3),
    blush: 1,
    ears: swing(0, 6, 2),
    front: [
      drift(0, [70, 300], [48, 60], heart(0.8), [-16, 12]),
      drift(0.34, [446, 320], [470, 70], heart(1), [14, -14]),
      drift(0.67, [100, 170], [84, -10], heart(0.55), [-10, 12]),
      drift(0.2, [404, 140], [420, -10], heart(0.5), [10, -12]),
    ],
  },
  {
    emoji: "😴",
    keyword: "сплю",
    seconds: 3,
    eyes: "shut",
    mouth: "snooze",
    arms: [-22, -22],
    nod: keys<number>([0, 4], [0.5, 11], [0.92, 12], [1, 4]),
    stretch: swing<Point>([1, 1], [1.025, 0.97]),
    ears: 10,
    onHead: [nightcap()],
    front: [
      drift(0, [372, 130], [452, -6], letter(Z, 1.15, "#ffffff", "#5f7be0"), [-8, 14]),
      drift(0.34, [372, 130], [452, -6], letter(Z, 0.85, "#ffffff", "#5f7be0"), [-8, 14]),
      drift(0.67, [372, 130], [452, -6], letter(Z, 0.6, "#ffffff", "#5f7be0"), [-8, 14]),
    ],
  },
  {
    emoji: "🎉",
    keyword: "ура",
    seconds: 2,
    eyes: "happy",
    mouth: "laugh",
    arms: [swing(130, 158, 2), swing(130, 158, 2)],
    hop: keys<Point>(
      [0, [0, 0]],
      [0.06, [0, 4]],
      [0.25, [0, -46]],
      [0.44, [0, 0]],
      [0.5, [0, 0]],
      [0.56, [0, 4]],
      [0.75, [0, -46]],
      [0.94, [0, 0]],
      [1, [0, 0]],
    ),
    stretch: keys<Point>(
      [0, [1, 1]],
      [0.06, [1.06, 0.9]],
      [0.16, [0.95, 1.06]],
      [0.25, [1, 1]],
      [0.44, [1, 1]],
      [0.5, [1.07, 0.91]],
      [0.56, [1.06, 0.9]],
      [0.66, [0.95, 1.06]],
      [0.75, [1, 1]],
      [0.94, [1, 1]],
      [1, [1, 1]],
    ),
    ears: swing(-6, 12, 2),
    blush: 1,
    onHead: [partyHat()],
    behind: confetti(12),
    front: confetti(9).reverse(),
  },
  {
    emoji: "😢",
    keyword: "грустно",
    seconds: 2.5,
    eyes: "wet",
    mouth: "wobble",
    brows: -20,
    arms: [4, 4],
    nod: swing(-3, 3),
    stretch: swing<Point>([1, 0.985], [1.01, 0.96], 2),
    ears: 22,
    behind: [],
    front: [
      ...[0, 0.33, 0.66].flatMap((start, i) => [
        drift(start, [166 + i * 8, 236], [146 + i * 4, 420], drop(0.7)),
        drift((start + 0.16) % 1, [346 - i * 8, 236], [366 - i * 4, 420], drop(0.7)),
      ]),
    ],
  },
  {
    emoji: "😡",
    keyword: "злюсь",
    seconds: 2,
    eyes: "open",
    mouth: "frown",
    brows: 24,
    blush: swing(0.7, 1, 2),
    arms: [swing(38, 46, 4), swing(38, 46, 4)],
    lean: swing(-1.6, 1.6, 6),
    stretch: swing<Point>([1, 1], [1.03, 0.97], 2),
    ears: swing(16, 22, 4),
    behind: [
      drift(0, [140, 130], [34, 60], puff(1), [0, -20]),
      drift(0.5, [140, 130], [46, 100], puff(0.8), [0, -20]),
      drift(0.1, [372, 130], [478, 60], puff(1), [0, 20]),
      drift(0.6, [372, 130], [466, 100], puff(0.8), [0, 20]),
    ],
    front: [],
  },
  {
    emoji: "😮",
    keyword: "ого",
    seconds: 2,
    eyes: "wide",
    mouth: "gasp",
    brows: -8,
    arms: [
      keys<number>([0, 16], [0.1, 16], [0.2, 96], [0.8, 88], [1, 16]),
      keys<number>([0, 16], [0.1, 16], [0.2, 96], [0.8, 88], [1, 16]),
    ],
    hop: keys<Point>([0, [0, 0]], [0.1, [0, 0]], [0.2, [0, -34]], [0.32, [0, 0]], [1, [0, 0]]),
    stretch: keys<Point>(
      [0, [1, 1]],
      [0.1, [1.05, 0.92]],
      [0.2, [0.95, 1.07]],
      [0.34, [1.03, 0.96]],
      [0.44, [1, 1]],
      [1, [1, 1]],
    ),
    ears: keys<number>([0, 6], [0.12, 8], [0.22, -12], [0.8, -8], [1, 6]),
    front: [
      group(
        {
          at: [430, 112],
          turn: swing(8, 16, 3),
          size: keys<Point>(
            [0, [0, 0]],
            [0.12, [0, 0]],
            [0.24, [1.25, 1.25]],
            [0.32, [1, 1]],
            [0.86, [1, 1]],
            [0.96, [0, 0]],
            [1, [0, 0]],
          ),
        },
        letter(CRY, 1.2, "#ffffff", "#f0503c"),
      ),
      group(
        {
          at: [84, 118],
          turn: swing(-8, -16, 3),
          size: keys<Point>(
            [0, [0, 0]],
            [0.16, [0, 0]],
            [0.28, [1.15, 1.15]],
            [0.36, [0.9, 0.9]],
            [0.86, [0.9, 0.9]],
            [0.96, [0, 0]],
            [1, [0, 0]],
          ),
        },
        letter(CRY, 1, "#ffffff", "#f0503c"),
      ),
    ],
  },
  {
    emoji: "🤔",
    keyword: "думаю",
    seconds: 3,
    eyes: "open",
    mouth: "flat",
    gaze: keys<Point>([0, [5, -3]], [0.45, [5, -3]], [0.55, [0, 0]], [0.95, [0, 0]], [1, [5, -3]]),
    brows: -10,
    arms: [keys<number>([0, 166], [0.3, 172], [0.6, 166], [1, 166]), -10],
    handsUp: true,
    nod: keys<number>([0, -8], [0.3, -6], [0.56, 6], [0.92, 5], [1, -8]),
    ears: keys<number>([0, 4], [0.54, 4], [0.6, -10], [0.68, 0], [1, 4]),
    front: [
      group(
        {
          at: [424, 108],
          shown: keys<number>([0, 1], [0.5, 1], [0.54, 0], [0.96, 0], [1, 1]),
          turn: swing(-6, 12, 2),
        },
        letter(QUESTION, 1, "#ffffff", "#5f7be0"),
      ),
      group(
        {
          at: [424, 112],
          size: keys<Point>(
            [0, [0, 0]],
            [0.52, [0, 0]],
            [0.6, [1.25, 1.25]],
            [0.66, [1, 1]],
            [0.92, [1, 1]],
            [0.98, [0, 0]],
            [1, [0, 0]],
          ),
        },
        bulb(keys<number>([0, 0], [0.6, 0], [0.62, 1], [1, 1])),
      ),
    ],
  },
  {
    emoji: "👍",
    keyword: "ок",
    seconds: 2,
    eyes: ["open", "happy"],
    mouth: "grin",
    arms: [10, keys<number>([0, 96], [0.15, 108], [0.3, 96], [0.5, 104], [0.7, 96], [1, 96])],
    hand: ({ coat, line }) => thumb(coat[1], line),
    nod: keys<number>([0, 0], [0.15, 7], [0.35, 3], [0.6, 7], [1, 0]),
    lean: swing(0, 2),
    blush: 0.9,
    ears: TWITCH,
    front: [
      group(
        {
          at: [458, 212],
          size: keys<Point>([0, [0, 0]], [0.1, [0, 0]], [0.25, [1.2, 1.2]], [0.45, [0, 0]], [1, [0, 0]]),
          turn: keys<number>([0, 0], [1, 90]),
        },
        spark(1.1),
      ),
      group(
        {
          at: [404, 176],
          size: keys<Point>([0, [0, 0]], [0.3, [0, 0]], [0.45, [0.8, 0.8]], [0.62, [0, 0]], [1, [0, 0]]),
          turn: keys<number>([0, 0], [1, 90]),
        },
        spark(1),
      ),
      group(
        {
          at: [478, 290],
          size: keys<Point>([0, [0, 0]], [0.45, [0, 0]], [0.6, [0.7, 0.7]], [0.8, [0, 0]], [1, [0, 0]]),
          turn: keys<number>([0, 0], [1, 90]),
        },
        spark(1),
      ),
    ],
  },
  {
    emoji: "☕",
    keyword: "кофе",
    seconds: 3,
    eyes: "tired",
    mouth: "smile",
    arms: [-52, -52],
    nod: keys<number>([0, 0], [0.4, 5], [0.7, 5], [1, 0]),
    stretch: BREATH,
    ears: 12,
    held: [group({ at: [256, 366] }, mug())],
    front: steam(256, 318),
  },
  {
    emoji: "🎧",
    keyword: "музыка",
    seconds: 2,
    eyes: "happy",
    mouth: "smile",
    arms: [swing(20, 40, 2), swing(40, 20, 2)],
    nod: swing(-9, 9, 2),
    lean: swing(4, -4, 2),
    stretch: swing<Point>([1, 1], [1.025, 0.965], 4),
    ears: swing(4, 14, 4),
    onHead: headphones(),
    front: [
      drift(0, [90, 200], [44, 30], note(1), [-12, 14]),
      drift(0.5, [60, 240], [92, 70], note(0.75, "#ff7ab8"), [10, -14]),
      drift(0.25, [430, 210], [472, 34], note(0.9, "#2fb8a6"), [12, -12]),
      drift(0.75, [452, 250], [424, 80], note(0.7, "#ff9f43"), [-12, 12]),
    ],
  },
];

const SHADOW = { path: oval(0, 0, 118, 14), fill: "#00000026" };

export function draw(creature: Creature, pose: Pose): Drawing {
  const { hop = [0, 0], stretch = BREATH, lean = 0, nod = 0, ears = TWITCH, arms, handsUp, hand } = pose;
  const limbs = [arm(creature, 1, arms[0]), arm(creature, -1, arms[1], hand?.(creature))];
  const head = group(
    { pivot: [HEAD[0], 286], turn: nod },
    ...creature.ears(ears),
    skull(creature),
    ...(creature.marks ?? []),
    ...face(creature, pose),
    ...(pose.onHead ?? []),
  );
  return {
    side: 512,
    seconds: pose.seconds,
    parts: [
      ...(pose.behind ?? []),
      group({ at: [256, 470] }, SHADOW),
      group(
        { at: hop },
        group(
          { pivot: [256, 466], size: stretch, turn: lean },
          ...(creature.tail?.(swing(-7, 9, 2)) ?? []),
          ...torso(creature),
          ...(handsUp ? [head, ...limbs] : [...limbs.slice(0, 0), head, ...limbs]),
          ...(pose.held ?? []),
        ),
      ),
      ...(pose.front ?? []),
    ],
  };
}

export const unused = { both, INK, cloud };
