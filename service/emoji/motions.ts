/*
 * Holds tables of key frames: how a picture shifts, turns and scales, and what flies around it.
 * The helpers build these tables while the module loads, so the same objects serve every use and
 * must not be altered; `animate` turns them into tracks. Times are frames, places are percent of
 * the box with y growing downwards, turns are degrees. The ease on a frame shapes the way into it
 * from the one before, `soft` when left out. A `size` may mix numbers and pairs, since `transform`
 * makes [88, 88] of 88.
 */
import type { Frame, Motion, Shape, Spark } from "./lottie";

/** Swings to and fro, less each time, and comes to rest. */
function swing(from: number, beat: number, ...angles: number[]): { frames: Frame[] } {
  // The angles are used as given, so it is the caller who makes them shrink. In `wave`, swing(2,
  // 13, -15, 13, -15, 11, -5) reaches -15 at frame 15, 13 at 28, and so on to -5 at 67, then rests
  // from 2 + 13 * 6 = 80, inside the length of 88. A motion shorter than from + beat * (angles +
  // 1) would end while still tilted.
  return {
    frames: [
      [from, 0],
      ...angles.map((angle, i): Frame => [from + beat * (i + 1), angle]),
      [from + beat * (angles.length + 1), 0],
    ],
  };
}

/** Little lifts beside a swing. */
function swingUp(from: number, beat: number, count: number): { frames: Frame[] } {
  // Negative y is up, so steps with an even index lift by 5 percent and the others come back down.
  // `laugh` takes 8 steps of 9 frames from 6: up at 15, 33, 51 and 69, down in between, and still
  // from 78 to the closing frame at 87. Its swing has the same beat but starts at 4, so each lift
  // peaks two frames after a negative angle.
  return {
    frames: [
      [from, [0, 0]],
      ...Array.from({ length: count }, (_, i): Frame => [from + beat * (i + 1), [0, i % 2 ? 0 : -5]]),
      [from + beat * (count + 1), [0, 0]],
    ],
  };
}

/** Where things fly from the middle, as seen from above: x, y, delay. */
const AROUND = [
  [-42, -34, 0],
  [41, -38, 3],
  [-46, 6, 6],
  [46, 2, 2],
  [-22, -46, 8],
  [20, -46, 5],
] as const;

/** Thrown out of the middle, turning, gone before they fall. */
function burst(from: number, shapes: readonly Shape[], colors: readonly string[]): Spark[] {
  // Shapes and colours are dealt out in turn, so neither list may be empty. Confetti has five
  // colours for six pieces: the sixth takes the first colour again, but as a ribbon instead of a
  // dot.
  return AROUND.map(([x, y, delay], i) => {
    // The longest delay is 8 and a piece lives for 46 frames, so confetti is gone by 70 and stars
    // by 72. Spark layers end with the motion, and a shorter one would cut them off in the air.
    const start = from + delay;
    // `sparkLayer` sets the pivot to 0, 0, so `move` is a place in the box, not a shift. The first
    // piece flies from 37.4, 39.8 to 8, 16, then sinks to 8, 22. Size 0 at the start keeps it
    // unseen during its delay.
    return {
      shape: shapes[i % shapes.length]!,
      color: colors[i % colors.length]!,
      move: {
        frames: [
          [start, [50 + x * 0.3, 50 + y * 0.3]],
          [start + 22, [50 + x, 50 + y], "rise"],
          [start + 46, [50 + x, 56 + y], "fall"],
        ],
      },
      turn: {
        frames: [
          [start, 0],
          [start + 46, x * 4, "even"],
        ],
      },
      size: {
        frames: [
          [start, 0],
          [start + 12, 100, "rise"],
          [start + 28, 100],
          [start + 46, 0],
        ],
      },
    };
  });
}

/** Rise at both sides, swaying, and fade. */
const floating = (shape: Shape, color: string): Spark[] =>
  [
    [14, 66, 6],
    [86, 60, 14],
    [24, 40, 30],
    [78, 34, 38],
  ].map(([x = 0, y = 0, start = 0], i) => ({
    shape,
    color,
    move: {
      frames: [
        [start, [x, y]],
        [start + 22, [x + (i % 2 ? -5 : 5), y - 18]],
        [start + 46, [x, y - 34]],
      ],
    },
    size: {
      frames: [
        [start, 0],
        [start + 14, 150 - i * 15, "rise"],
        [start + 32, 140 - i * 15],
        [start + 46, 0],
      ],
    },
  }));

/**
 * All six digits are needed: `sparkLayer` reads them in pairs, and a short form such as "#abc"
 * would give it a single channel.
 */
const PARTY = ["#ff5a5f", "#ffc53d", "#3ec8ff", "#7bd64b", "#b57bff"];
const GOLD = ["#ffc53d", "#ffe08a"];

/**
 * `satisfies` checks the entries but keeps their exact names in the type. The last heart starts at
 * 38 and fades out at 84, so a motion needs at least that length to show all four to the end.
 */
export const SPARKS = {
  confetti: burst(16, ["dot", "ribbon"], PARTY),
  stars: burst(18, ["star"], GOLD),
  hearts: floating("heart", "#ff7d95"),
} satisfies Record<string, readonly Spark[]>;

/**
 * Each begins and ends as the still picture stands, and stays in its box, which cuts off what leaves it: a picture that
 * jumps is a little smaller meanwhile.
 */
export const MOTIONS = {
  jump: {
    length: 84,
    pivot: [50, 96],
    size: {
      frames: [
        [0, 100],
        [9, [98, 80]],
        [22, [82, 88], "rise"],
        [36, [84, 84]],
        [44, [96, 74], "fall"],
        [56, [84, 90]],
        [68, [98, 92]],
        [84, 100],
      ],
    },
    move: {
      frames: [
        [9, [0, 0]],
        [24, [0, -11], "rise"],
        [42, [0, 0], "fall"],
        [54, [0, -5], "rise"],
        [66, [0, 0], "fall"],
      ],
    },
    turn: {
      frames: [
        [9, 0],
        [24, -7, "rise"],
        [42, 5],
        [56, -2],
        [70, 0],
      ],
    },
  },
  laugh: {
    length: 96,
    pivot: [50, 60],
    size: {
      frames: [
        [0, 100],
        [10, 88],
        [80, 88],
        [96, 100],
      ],
    },
    turn: swing(4, 9, -10, 9, -10, 9, -8, 6, -4),
    move: swingUp(6, 9, 8),
  },
  droop: {
    length: 100,
    pivot: [50, 92],
    size: {
      frames: [
        [0, 100],
        [26, [97, 86]],
        [60, [97, 86]],
        [100, 100],
      ],
    },
    turn: {
      frames: [
        [0, 0],
        [26, -7],
        [44, -4],
        [60, -7],
        [84, 2],
        [100, 0],
      ],
    },
  },
  shiver: {
    length: 76,
    size: {
      frames: [
        [0, 100],
        [12, 88],
        [58, 90],
        [76, 100],
      ],
    },
    move: {
      frames: [
        [6, [0, 0]],
        ...Array.from({ length: 12 }, (_, i): Frame => [10 + i * 4, [i % 2 ? -4 : 4, 0]]),
        [62, [0, 0]],
      ],
    },
  },
  beat: {
    length: 92,
    pivot: [50, 54],
    size: {
      frames: [
        [0, 100],
        [10, 80],
        [18, 100, "rise"],
        [27, 84],
        [36, 100, "rise"],
        [52, 80],
        [60, 100, "rise"],
        [69, 88],
        [80, 100],
      ],
    },
  },
  wave: {
    length: 88,
    pivot: [52, 90],
    size: {
      frames: [
        [0, 100],
        [12, 86],
        [70, 86],
        [88, 100],
      ],
    },
    turn: swing(2, 13, -15, 13, -15, 11, -5),
  },
  clap: {
    length: 72,
    pivot: [50, 70],
    size: {
      frames: [
        [0, 100],
        [9, [80, 94]],
        [17, [96, 90]],
        [26, [80, 94]],
        [34, [96, 90]],
        [43, [80, 94]],
        [56, [100, 96]],
        [72, 100],
      ],
    },
    turn: swing(4, 14, -5, 5, -3),
  },
  nudge: {
    length: 64,
    size: {
      frames: [
        [0, 100],
        [10, 84],
        [46, 88],
        [64, 100],
      ],
    },
    turn: swing(0, 11, 8, -12, 9, -4),
  },
  jelly: {
    length: 78,
    pivot: [50, 94],
    size: {
      frames: [
        [0, 100],
        [9, [100, 82]],
        [20, [86, 100]],
        [31, [100, 88]],
        [42, [91, 100]],
        [53, [100, 94]],
        [64, [97, 100]],
        [78, 100],
      ],
    },
  },
  sway: {
    length: 104,
    pivot: [50, 96],
    size: {
      frames: [
        [0, 100],
        [16, 92],
        [80, 94],
        [104, 100],
      ],
    },
    turn: swing(0, 17, -9, 8, -6, 4, -2),
  },
  swim: {
    length: 96,
    size: {
      frames: [
        [0, 100],
        [14, 84],
        [76, 84],
        [96, 100],
      ],
    },
    turn: swing(0, 16, -10, 9, -9, 6, -2),
    move: {
      frames: [
        [0, [0, 0]],
        [20, [-6, 3]],
        [44, [5, -5]],
        [68, [-3, 3]],
        [90, [0, 0]],
      ],
    },
  },
  /** Out on the left and in again from the right, braking. */
  drive: {
    length: 92,
    pivot: [50, 90],
    move: {
      frames: [
        [0, [0, 0]],
        [14, [5, 0]],
        [38, [-112, 0], "fall"],
        [39, [112, 0], "even"],
        [66, [-5, 0], "rise"],
        [80, [0, 0]],
      ],
    },
    turn: {
      frames: [
        [0, 0],
        [14, 3],
        [26, -3],
        [50, -2],
        [66, 5],
        [78, -2],
        [92, 0],
      ],
    },
  },
  /** The same as `drive`, but into the upper corner, where planes and rockets point. */
  fly: {
    length: 92,
    move: {
      frames: [
        [0, [0, 0]],
        [14, [-5, 5]],
        [38, [110, -110], "fall"],
        [39, [-110, 110], "even"],
        [68, [4, -4], "rise"],
        [84, [0, 0]],
      ],
    },
  },
  ring: {
    length: 92,
    pivot: [50, 8],
    size: {
      frames: [
        [0, 100],
        [12, 84],
        [70, 86],
        [92, 100],
      ],
    },
    turn: swing(0, 11, 13, -13, 11, -9, 6, -3),
  },
  pop: {
    length: 80,
    size: {
      frames: [
        [0, 100],
        [10, 68],
        [24, 92, "rise"],
        [34, 82],
        [44, 88],
        [60, 88],
        [80, 100],
      ],
    },
    turn: swing(4, 9, -9, 8, -4, 2),
  },
  bounce: {
    length: 92,
    size: {
      frames: [
        [0, 100],
        [8, [84, 70]],
        [20, 72, "rise"],
        [38, 72],
        [42, [82, 62], "fall"],
        [52, 72],
        [64, 72],
        [68, [80, 66], "fall"],
        [80, 92],
        [92, 100],
      ],
    },
    move: {
      frames: [
        [0, [0, 0]],
        [8, [0, 13]],
        [24, [0, -13], "rise"],
        [42, [0, 15], "fall"],
        [55, [0, -2], "rise"],
        [68, [0, 13], "fall"],
        [82, [0, 1]],
        [92, [0, 0]],
      ],
    },
    turn: {
      frames: [
        [8, 0],
        [68, 360, "rise"],
      ],
    },
  },
} satisfies Record<string, Motion>;
