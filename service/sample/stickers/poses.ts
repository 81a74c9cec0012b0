/*
 * Describes what a creature can do and puts creature and pose together into one drawing. A pose is
 * mostly data: a face, motions for body, head, ears and arms, and props; helpers such as jump and
 * popUp write the longer key lists. In draw() the motions nest, so that a hop carries the
 * stretched and leaning body, which in turn carries the nodding head with its face, tears and hat.
 * Props in front and behind stay outside that nest and keep still when the creature jumps.
 */
import { type Arm, arm, type Creature, HEAD, skull, TWITCH, torso } from "./creatures";
import { type Face, face } from "./faces";
import { type Drawing, group, keys, type Moving, oval, type Part, type Point, swing } from "./lottie";
import {
  bulb,
  CRY,
  confetti,
  drift,
  drop,
  earCups,
  headband,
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
  thumbUp,
  Z,
} from "./props";

/** One thing that every creature can do. */
interface Pose extends Face {
  emoji: string;
  /**
   * Becomes part of the sticker's name next to that of the creature, so two poses can't share one
   * without a clash.
   */
  keyword: string;
  /**
   * All key times in the pose are shares of this, so a longer loop slows every motion at once.
   */
  seconds: number;
  /** Off the ground, and back. */
  hop?: Moving<Point>;
  /** Around the feet. */
  stretch?: Moving<Point>;
  /**
   * Degrees for the whole body, around the same point at the feet as the stretch.
   */
  lean?: Moving<number>;
  /**
   * Degrees for the head alone, around a point at y 286; it comes on top of the lean.
   */
  nod?: Moving<number>;
  /**
   * Handed to the creature's own ears, which decide what to make of it; TWITCH takes over without
   * it.
   */
  ears?: Moving<number>;
  /**
   * A function where an arm needs the creature's own colours, as a hand with a raised thumb does.
   */
  arms: readonly [left: Arm, right: Arm] | ((creature: Creature) => readonly [left: Arm, right: Arm]);
  /**
   * Drawn around its own zero, which is put on the creature's crown and scaled to it.
   */
  hat?: Part;
  /**
   * Over the face, but under the hat.
   */
  onHead?: readonly Part[];
  /**
   * In front of the ears and behind the skull, so the skull hides its middle.
   */
  behindFace?: Part;
  /** Comes out of an eye: its place is the zero, outwards is to the left. */
  tears?: readonly Part[];
  /** Moves along with the body. */
  held?: Part;
  /**
   * Painted before everything else, even the shadow, and placed in the drawing's own units.
   */
  behind?: readonly Part[];
  /**
   * Painted last, in the drawing's own units; neither the hop nor the 0.9 scale reaches it.
   */
  front?: readonly Part[];
}

/**
 * For a pose without a stretch of its own, so that no creature stands frozen.
 */
const BREATH = swing<Point>([1, 1], [1.012, 0.985]);
const WHITE = "#ffffff";

/** Down, up and down again; `at` is when the feet leave the ground. */
const jump = (height: number, ...starts: number[]) => ({
  hop: keys<Point>(
    [0, [0, 0]],
    ...starts.flatMap((at) => [
      [at, [0, 0]] as const,
      [at + 0.14, [0, -height]] as const,
      [at + 0.28, [0, 0]] as const,
    ]),
    [1, [0, 0]],
  ),
  stretch: keys<Point>(
    [0, [1, 1]],
    ...starts.flatMap((at) => [
      [at - 0.06, [1.07, 0.9]] as const,
      [at + 0.05, [0.95, 1.07]] as const,
      [at + 0.16, [1, 1]] as const,
      [at + 0.31, [1.06, 0.92]] as const,
      [at + 0.4, [1, 1]] as const,
    ]),
    [1, [1, 1]],
  ),
});

/** Springs up at one moment and is gone at another. */
const popUp = (from: number, to: number, size = 1): Moving<Point> =>
  keys<Point>(
    [0, [0, 0]],
    [from, [0, 0]],
    [from + 0.09, [size * 1.25, size * 1.25]],
    [from + 0.15, [size, size]],
    [to - 0.08, [size, size]],
    [to, [0, 0]],
    [1, [0, 0]],
  );

/**
 * The spark turns from -20 to 90 degrees and snaps back as the loop restarts, unseen because its
 * size is 0 then. With a start of 0.1 it appears after 0.1, overshoots at 0.19, settles at 0.25,
 * shrinks from 0.44 and is gone at 0.52. The start can't go beyond 0.58, or the last keys would
 * pass the end of the loop.
 */
const twinkle = (at: Point, start: number, size: number): Part =>
  group({ at, size: popUp(start, start + 0.42, size), turn: keys<number>([0, -20], [1, 90]) }, spark(1));

/**
 * Each entry yields one sticker for every creature, in this order, so moving an entry changes the
 * positions of the figures. Key lists should end on the value they begin with, unless the part is
 * hidden at that moment. Starts given to jump need room: its stretch reaches from 0.06 before a
 * start to 0.4 after it. With 0.08 and 0.58 the first jump is over at 0.48, the second begins to
 * crouch at 0.52 and ends at 0.98.
 */
export const POSES: readonly Pose[] = [
  {
    emoji: "👋",
    keyword: "привет",
    seconds: 2,
    eyes: "open",
    mouth: "grin",
    arms: [{ turn: 14 }, { turn: swing(128, 162, 4) }],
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
    arms: [{ turn: swing(-34, -44, 4) }, { turn: swing(-34, -44, 4) }],
    stretch: swing<Point>([1, 1], [1.035, 0.955], 4),
    nod: swing(-5, 5, 2),
    ears: swing(0, 8, 4),
    blush: 1,
    tears: [
      drift(0, [-22, 2], [-120, 50], drop(0.75), [60, 110]),
      drift(0.5, [-22, 2], [-104, 104], drop(0.6), [50, 130]),
    ],
  },
  {
    emoji: "😍",
    keyword: "люблю",
    seconds: 2.5,
    eyes: "heart",
    mouth: "grin",
    arms: [
      { turn: swing(150, 157), reach: 0.92 },
      { turn: swing(150, 157), reach: 0.92 },
    ],
    nod: swing(-5, 5),
    lean: swing(-3, 3),
    blush: 1,
    ears: swing(0, 6, 2),
    front: [
      drift(0, [66, 330], [48, 70], heart(0.8), [-16, 12]),
      drift(0.34, [448, 340], [468, 80], heart(1), [14, -14]),
      drift(0.67, [104, 190], [90, 10], heart(0.55), [-10, 12]),
      drift(0.2, [408, 170], [420, 10], heart(0.5), [10, -12]),
    ],
  },
  {
    emoji: "😴",
    keyword: "сплю",
    seconds: 3,
    eyes: "shut",
    mouth: "snooze",
    arms: [{ turn: -22 }, { turn: -22 }],
    nod: keys<number>([0, 4], [0.5, 10], [0.92, 11], [1, 4]),
    stretch: swing<Point>([1, 1], [1.025, 0.97]),
    ears: 10,
    hat: nightcap(),
    front: [1.15, 0.85, 0.6].map((size, i) =>
      drift(i / 3, [384, 178], [458, 34], letter(Z, size, WHITE, "#5f7be0"), [-8, 14]),
    ),
  },
  {
    emoji: "🎉",
    keyword: "ура",
    seconds: 2,
    eyes: "happy",
    mouth: "laugh",
    arms: [{ turn: swing(128, 158, 2) }, { turn: swing(128, 158, 2) }],
    ...jump(34, 0.08, 0.58),
    ears: swing(-6, 12, 2),
    blush: 1,
    hat: partyHat(),
    behind: confetti(14),
    front: confetti(8).reverse(),
  },
  {
    emoji: "😢",
    keyword: "грустно",
    seconds: 2.5,
    eyes: "wet",
    mouth: "wobble",
    brows: -20,
    arms: [{ turn: 4 }, { turn: 4 }],
    nod: swing(-3, 3),
    stretch: swing<Point>([1, 0.985], [1.01, 0.96], 2),
    ears: 22,
    tears: [0, 0.33, 0.66].map((start) => drift(start, [-8, 26], [-26, 190], drop(0.72))),
  },
  {
    emoji: "😡",
    keyword: "злюсь",
    seconds: 2,
    eyes: "open",
    mouth: "frown",
    brows: 24,
    blush: swing(0.7, 1, 2),
    arms: [{ turn: swing(38, 46, 4) }, { turn: swing(38, 46, 4) }],
    lean: swing(-1.6, 1.6, 6),
    stretch: swing<Point>([1, 1], [1.03, 0.97], 2),
    ears: swing(16, 22, 4),
    behind: [
      drift(0, [140, 170], [42, 80], puff(1), [0, -20]),
      drift(0.5, [140, 170], [52, 124], puff(0.8), [0, -20]),
      drift(0.1, [372, 170], [470, 80], puff(1), [0, 20]),
      drift(0.6, [372, 170], [460, 124], puff(0.8), [0, 20]),
    ],
  },
  {
    emoji: "😮",
    keyword: "ого",
    seconds: 2,
    eyes: "wide",
    mouth: "gasp",
    brows: -8,
    arms: [
      { turn: keys<number>([0, 16], [0.1, 16], [0.2, 104], [0.8, 92], [1, 16]) },
      { turn: keys<number>([0, 16], [0.1, 16], [0.2, 104], [0.8, 92], [1, 16]) },
    ],
    ...jump(36, 0.1),
    ears: keys<number>([0, 6], [0.12, 8], [0.22, -12], [0.8, -8], [1, 6]),
    front: [
      group(
        { at: [436, 116], turn: swing(8, 16, 3), size: popUp(0.12, 0.95) },
        letter(CRY, 1.2, WHITE, "#f0503c"),
      ),
      group(
        { at: [78, 124], turn: swing(-8, -16, 3), size: popUp(0.17, 0.95) },
        letter(CRY, 1, WHITE, "#f0503c"),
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
    arms: [
      { turn: keys<number>([0, 208], [0.25, 213], [0.5, 208], [0.75, 213], [1, 208]), reach: 0.72 },
      { turn: -38 },
    ],
    nod: keys<number>([0, -7], [0.3, -5], [0.56, 5], [0.92, 4], [1, -7]),
    ears: keys<number>([0, 4], [0.54, 4], [0.6, -10], [0.68, 0], [1, 4]),
    front: [
      group(
        { at: [436, 100], size: popUp(0.02, 0.52), turn: swing(-6, 12, 2) },
        letter(QUESTION, 1, WHITE, "#5f7be0"),
      ),
      group(
        { at: [436, 106], size: popUp(0.54, 0.99) },
        bulb(keys<number>([0, 0], [0.62, 0], [0.64, 1], [1, 1])),
      ),
    ],
  },
  {
    emoji: "👍",
    keyword: "ок",
    seconds: 2,
    eyes: ["open", "happy"],
    mouth: "grin",
    // Called by draw() with the creature at hand, so that the thumb gets the deeper colour of the
    // coat and the same outline as the rest.
    arms: ({ coat, line }) => [
      { turn: 10 },
      {
        turn: keys<number>([0, 96], [0.15, 110], [0.3, 96], [0.5, 104], [0.7, 96], [1, 96]),
        hand: thumbUp(coat[1], line),
      },
    ],
    nod: keys<number>([0, 0], [0.15, 7], [0.35, 3], [0.6, 7], [1, 0]),
    lean: swing(0, 2),
    blush: 0.9,
    front: [twinkle([462, 214], 0.1, 1.1), twinkle([404, 190], 0.3, 0.8), twinkle([482, 330], 0.48, 0.7)],
  },
  {
    emoji: "☕",
    keyword: "кофе",
    seconds: 3,
    eyes: "tired",
    mouth: "smile",
    arms: [{ turn: -52 }, { turn: -52 }],
    nod: keys<number>([0, 0], [0.4, 5], [0.7, 5], [1, 0]),
    ears: 12,
    held: group({ at: [256, 370] }, mug()),
    front: steam(256, 348),
  },
  {
    emoji: "🎧",
    keyword: "музыка",
    seconds: 2,
    eyes: "happy",
    mouth: "smile",
    arms: [{ turn: swing(20, 40, 2) }, { turn: swing(40, 20, 2) }],
    nod: swing(-9, 9, 2),
    lean: swing(4, -4, 2),
    stretch: swing<Point>([1, 1], [1.025, 0.965], 4),
    ears: swing(4, 14, 4),
    onHead: earCups,
    behindFace: headband,
    front: [
      drift(0, [84, 240], [44, 50], note(1), [-12, 14]),
      drift(0.5, [56, 280], [92, 90], note(0.75, "#ff7ab8"), [10, -14]),
      drift(0.25, [434, 250], [472, 54], note(0.9, "#2fb8a6"), [12, -12]),
      drift(0.75, [456, 290], [424, 100], note(0.7, "#ff9f43"), [-12, 12]),
    ],
  },
];

/**
 * About 15% black around its own zero. It is placed outside the hopping group and so stays on the
 * ground during a jump.
 */
const SHADOW = { path: oval(0, 0, 108, 13), fill: "#00000026" };
/** Leaves room above for ears, hats and jumps. */
const SIZE: Point = [0.9, 0.9];

/**
 * Expects a creature measured in the same 512 units as the drawing. Optional parts may be
 * undefined, since they are dropped when the drawing is written out.
 */
export function draw(creature: Creature, pose: Pose): Drawing {
  const { hop = [0, 0], stretch = BREATH, lean = 0, nod = 0, ears = TWITCH, tears = [] } = pose;
  // From here on it makes no difference whether the pose listed its arms or computed them.
  const [left, right] = typeof pose.arms === "function" ? pose.arms(creature) : pose.arms;
  const { eyes, crown = { y: 110, size: 1 } } = creature;
  // Painted in this order: ears, whatever goes behind the face, skull, marks, face, tears, things
  // on the head, hat. The tears are used twice, the second time with their width negated: a point
  // at -22 lies 22 units left of the left eye and 22 right of the right one. That is why a pose
  // describes them for one eye only.
  const head = group(
    { pivot: [HEAD[0], 286], turn: nod },
    ...creature.ears(ears),
    pose.behindFace,
    skull(creature),
    ...(creature.marks ?? []),
    ...face(creature, pose),
    group({ at: [256 - eyes.apart, eyes.y] }, ...tears),
    group({ at: [256 + eyes.apart, eyes.y], size: [-1, 1] }, ...tears),
    ...(pose.onHead ?? []),
    group({ at: [256, crown.y], size: [crown.size, crown.size] }, pose.hat),
  );
  // The tail comes first and so lies behind the torso; a creature without one adds nothing. Arms
  // follow the head and can pass in front of the face, and a held thing covers the arms.
  const body = group(
    { pivot: [256, 466], size: stretch, turn: lean },
    ...(creature.tail?.(swing(-7, 9, 2)) ?? []),
    ...torso(creature),
    head,
    arm(creature, 1, left),
    arm(creature, -1, right),
    pose.held,
  );
  // The outer group shrinks the creature around its feet and sets them 10 units lower. A point at
  // y 110 ends up at 476 - 356 * 0.9, or 155.6, which leaves the room above. The hop lies inside
  // that scale, so a jump of 34 lifts the body by 30.6 units.
  return {
    side: 512,
    seconds: pose.seconds,
    parts: [
      ...(pose.behind ?? []),
      group({ at: [256, 480] }, SHADOW),
      group({ pivot: [256, 466], at: [256, 476], size: SIZE }, group({ at: hop }, body)),
      ...(pose.front ?? []),
    ],
  };
}
