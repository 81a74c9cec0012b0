/** The sample's music as scores: chords and notes are half-tones from A, lengths are beats. */

/** Played under a film too. */
export const calm = {
  chords: [
    [0, 3, 7],
    [-4, 0, 3],
    [3, 7, 10],
    [-2, 2, 5],
  ],
  pattern: [[0], [1], [2], [3], [2], [1], [2], [1]],
  beat: 0.32,
};
/**
 * The lengths repeat every five notes, 12 beats a round: the sixth note, 5, starts again at 2
 * beats. Thirteen notes make two rounds and the first three lengths of a third, 12 + 12 + 8 = 32
 * beats, so adding or removing a note shifts the lengths of those after it.
 */
export const rain = [7, 10, 12, 10, 7, 5, 3, 5, 7, 3, 0, 3, 5].map((steps, i) => [
  steps,
  [2, 2, 4, 3, 1][i % 5],
]);

/**
 * Paired by position with the lengths below, 19 of each. A note added here without its length
 * would get undefined there.
 */
const lullaby = [7, 4, 0, 2, 4, 2, 0, -3, 0, 2, 4, 7, 9, 7, 4, 2, 4, 2, 0];
/**
 * These add up to 33 beats, in groups of three throughout. The rest of 3 that the lullaby adds
 * below brings it to 36, twelve rounds of its three-step pattern.
 */
const lengths = [2, 1, 2, 1, 3, 2, 1, 2, 1, 3, 2, 1, 2, 1, 3, 1, 1, 1, 3];
/** Sung as well. */
export const waltz = lullaby.map((steps, i) => [steps, lengths[i]]);
/**
 * Written an octave lower than it is played: the entry for this tune adds 12 to each step, so the
 * first note, -2, becomes 10.
 */
const ride = [-2, 2, 5, 7, 5, 2, 3, 5, 7, 10, 9, 7, 5, 2, 0, -2];

/**
 * Stands in a melody where a beat has no note. Code that shifts a melody has to test for it first,
 * since null + 12 is 12 in JavaScript and the rest would turn into a note.
 */
const R = null;

/**
 * Optional keys such as drums, pads and seed are missing from some tunes, so a reader has to cope
 * without them. In the melodies written out note by note, a bar has as many beats as the pattern
 * has steps: with 8 steps, a line of two bars adds up to 16, and with 3 steps, a line of four bars
 * to 12. To lengthen a note, take the beats from its neighbours or from a rest, or the melody
 * slides against the pattern. The lullaby is raised by 12 here and not in the waltz itself, which
 * is also sung at its own pitch.
 */
export const TUNES = [
  {
    file: "lullaby.mp3",
    artist: "Соня",
    title: "Колыбельная для трамвая",
    seconds: 38,
    beat: 0.4,
    chords: [
      [0, 4, 7],
      [-3, 0, 4],
      [-7, -3, 0],
      [-5, -1, 2],
    ],
    pattern: [[0], [1, 2], [1, 2]],
    melody: [...waltz, [R, 3]].map(([steps, long]) => [steps === R ? R : steps + 12, long]),
    lead: "box",
  },
  {
    file: "rain.mp3",
    artist: "Соня",
    title: "Тёплый дождь",
    ...calm,
    seconds: 40,
    melody: rain,
    lead: "bell",
    seed: 8,
  },
  {
    file: "ride.mp3",
    artist: "Борис и звонок",
    title: "Под горку",
    seconds: 34,
    beat: 0.23,
    chords: [
      [-2, 2, 5],
      [3, 7, 10],
      [-7, -3, 0],
      [-2, 2, 5],
    ],
    pattern: [[0], [2], [1, 2], [2], [0], [2], [1, 2], [3]],
    melody: ride.map((steps, i) => [steps + 12, [2, 1, 1, 2, 1, 1][i % 6]]),
    lead: "string",
    drums: true,
    pads: false,
  },
  {
    file: "turn.mp3",
    artist: "Тимур и перевал",
    title: "Первый поворот",
    seconds: 52,
    beat: 0.21,
    chords: [
      [-7, -3, 0],
      [0, 4, 7],
      [2, 5, 9],
      [-2, 2, 5],
    ],
    pattern: [[0], [2], [1, 2], [2], [0], [2], [1, 2], [3]],
    // biome-ignore format: a line holds two bars
    melody: [
      [9, 2], [12, 1], [14, 1], [12, 2], [9, 1], [7, 1], [5, 2], [7, 1], [9, 1], [7, 2], [R, 2],
      [9, 2], [12, 1], [14, 1], [17, 2], [14, 1], [12, 1], [14, 2], [12, 1], [9, 1], [7, 2], [R, 2],
      [12, 3], [9, 1], [7, 2], [5, 2], [4, 2], [7, 2], [R, 4],
      [14, 3], [12, 1], [9, 2], [7, 2], [9, 2], [5, 4], [R, 2],
    ],
    lead: "string",
    drums: true,
    seed: 11,
  },
  {
    file: "windows.mp3",
    artist: "Соня",
    title: "Окна электрички",
    seconds: 48,
    beat: 0.27,
    chords: [
      [0, 3, 7],
      [3, 7, 10],
      [-4, 0, 3],
      [-2, 2, 5],
    ],
    pattern: [[0], [2], [1], [3], [2], [1]],
    // biome-ignore format: a line holds two bars
    melody: [
      [12, 3], [10, 1], [7, 2], [5, 2], [7, 1], [3, 3],
      [0, 3], [3, 1], [5, 2], [7, 4], [R, 2],
      [7, 2], [10, 1], [12, 3], [15, 3], [12, 1], [10, 2],
      [8, 3], [7, 1], [3, 2], [5, 4], [R, 2],
    ],
    lead: "bell",
    seed: 12,
  },
  {
    file: "tea.mp3",
    artist: "Два подстаканника",
    title: "Чай в плацкарте",
    seconds: 46,
    beat: 0.34,
    chords: [
      [-2, 2, 5],
      [-5, -2, 2],
      [-9, -5, -2],
      [-7, -3, 0],
    ],
    pattern: [[0], [1, 2], [1, 2]],
    // biome-ignore format: a line holds four bars
    melody: [
      [14, 2], [17, 1], [19, 2], [17, 1], [15, 1], [14, 1], [12, 1], [12, 3],
      [14, 2], [10, 1], [10, 1], [12, 1], [14, 1], [12, 2], [10, 1], [9, 2], [R, 1],
      [17, 2], [19, 1], [22, 2], [19, 1], [19, 1], [17, 1], [15, 1], [12, 3],
      [14, 1], [15, 1], [14, 1], [10, 2], [7, 1], [10, 2], [9, 1], [10, 2], [R, 1],
    ],
    lead: "box",
    seed: 13,
  },
  {
    file: "yards.mp3",
    artist: "Катя и дворник",
    title: "Дворами",
    seconds: 44,
    beat: 0.23,
    chords: [
      [-7, -4, 0],
      [-4, 0, 3],
      [-11, -7, -4],
      [-9, -5, -2],
    ],
    pattern: [[0], [], [1, 2], [2], [0], [1], [1, 2], []],
    // biome-ignore format: a line holds two bars
    melody: [
      [12, 1], [R, 1], [12, 1], [10, 1], [8, 2], [5, 2], [8, 1], [10, 1], [12, 2], [10, 2], [R, 2],
      [13, 1], [R, 1], [13, 1], [12, 1], [10, 2], [8, 2], [10, 1], [8, 1], [7, 3], [R, 3],
      [17, 2], [15, 1], [12, 1], [10, 2], [12, 2], [8, 1], [10, 1], [12, 1], [15, 1], [12, 2], [R, 2],
      [10, 2], [8, 2], [5, 2], [8, 2], [7, 2], [3, 2], [5, 2], [R, 2],
    ],
    lead: "string",
    drums: true,
    pads: false,
    seed: 14,
  },
  {
    file: "station.mp3",
    artist: "Хор пассажиров",
    title: "Станция без названия",
    seconds: 56,
    beat: 0.46,
    chords: [
      [-4, 0, 3],
      [-7, -4, 0],
      [-11, -7, -4],
      [-9, -5, -2],
    ],
    pattern: [[0], [1], [2], [3]],
    // biome-ignore format: a line holds two bars
    melody: [
      [12, 2], [15, 2], [17, 3], [15, 1],
      [13, 2], [12, 2], [10, 3], [R, 1],
      [8, 2], [12, 2], [12, 3], [10, 1],
      [8, 3], [5, 1], [7, 3], [R, 1],
    ],
    lead: "bell",
    seed: 15,
  },
];
