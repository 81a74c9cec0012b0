/** Every pose of a pet with fur, drawn from what its species says of its body. */
import { bodyFrom } from "./body.mjs";
import { band, FLOOR, fill, line, solid } from "./figure.mjs";
import { beats, blink, late, shaped, squash, sway } from "./motion.mjs";
import { blob, curve, oval, pair } from "./paths.mjs";
import {
  addBed,
  addClawMarks,
  addCrumbs,
  addDreams,
  addGrumble,
  addHeap,
  addHearts,
  addTear,
  bowl,
  FOODS,
  thermometer,
} from "./things.mjs";

/** @param {import("./body.mjs").Anatomy} anatomy */
export function furry(anatomy) {
  // Size and tilt fall back to 100 and 1 for an anatomy that leaves them out; the kitten passes 86
  // and 1.8.
  const { eyes: eye, ears, chest, paws, size = 100, tilt = 1 } = anatomy;
  const body = bodyFrom(anatomy);
  const { start, shade, addHead, addNeck, addSeat, addForelegs, addProfile, addLoaf, barrel, leg } = body;
  // Y grows downwards, so a negative value lies above the origin. Two drooping poses use a lower
  // point of their own: -55 in `sad` and -60 in `sulk`.
  const HEAD = [0, -62];

  function sit() {
    const figure = start(2.8);
    // This `body` is a part of the figure and hides the outer `body` that `furry` returns. The
    // seat comes first because the forelegs need its root, and the neck and head its body.
    const { root, body } = addSeat(figure, { breath: squash(sway(0.022, 1, 0.1)) });
    addForelegs(figure, root);
    addNeck(figure, { on: body, at: [0, -55] });
    // Head and gaze rest until about 0.35, turn together and are back by 0.92, so the loop closes
    // at rest. `tilt` scales only the turn: at 1.8 the keys -2 and 4.5 become -3.6 and 8.1.
    addHead(figure, {
      on: body,
      at: HEAD,
      turn: shaped(
        beats([0, -2], [0.35, -2], [0.46, 4.5], [0.52, 4], [0.8, 4], [0.92, -2]),
        (value) => value * tilt,
      ),
      lids: blink(0.3, 0.82),
      look: { x: beats([0, 0], [0.36, 0], [0.46, 5], [0.78, 5], [0.9, 0]) },
      flick: beats([0, 0], [0.55, 0], [0.6, 12, "rise"], [0.66, -3], [0.7, 8], [0.76, 0]),
    });
    return figure;
  }

  /** Treads with its paws for joy. */
  function purr() {
    const figure = start(1.6);
    const { root, body } = addSeat(figure, { breath: squash(sway(0.03, 2)) });
    // One paw follows this track and the other the same track half a loop later, so they
    // alternate: at 0.25 the first is raised to -9 while the second is down at 1.
    const tread = beats([0, 0], [0.25, -9], [0.5, 0], [0.75, 1]);
    addForelegs(figure, root, { y: tread }, { y: late(tread, 0.5) });
    addNeck(figure, { on: body, at: [0, -55] });
    addHead(figure, {
      on: body,
      at: HEAD,
      eyes: "happy",
      turn: sway(6, 1, 0.05),
      look: { x: sway(3, 1, 0) },
      y: sway(1.5, 2),
      droop: ears.happy,
      flick: late(sway(4, 1), 0.1),
    });
    addHearts(figure, [182, 52], [18, 44]);
    return figure;
  }

  /** Goes in leaps, the ears flying after. */
  function hop() {
    const figure = start(anatomy.pace);
    // Drives the second leg, and the fourth 0.04 of a loop later. The first swings the other way,
    // 48 against -42 around 0.4, which spreads the legs in mid-leap. Legs are told apart by their
    // place in the list, so the empty third entry has to stay.
    const reach = beats([0, 0], [0.2, 12], [0.42, -42], [0.66, 22], [0.8, 0]);
    // Squashed before take-off and on landing, stretched in between: -0.06 at 0.2 gives 104.2 wide
    // and 94 high, 0.05 at 0.36 gives 96.5 and 105.
    addProfile(figure, {
      body: {
        y: beats([0, 0], [0.2, 0, "rise"], [0.46, -17, "fall"], [0.74, 0]),
        turn: beats([0, 0], [0.2, 4], [0.36, -9], [0.66, 7], [0.84, 0]),
        size: squash(beats([0, 0], [0.2, -0.06], [0.36, 0.05], [0.7, 0], [0.84, -0.07])),
      },
      legs: [
        { turn: beats([0, 0], [0.2, -4], [0.4, 48], [0.7, -14], [0.84, 0]) },
        { turn: reach },
        {},
        { turn: late(reach, 0.04) },
      ],
      head: {
        turn: beats([0, 0], [0.24, 4], [0.42, 6], [0.7, -6]),
        flick: beats(
          [0, 0],
          [0.25, 4],
          [0.4, ears.isOver ? 8 : -10],
          [0.62, ears.isOver ? -13 : 14],
          [0.86, 6],
        ),
      },
    });
    return figure;
  }

  function walk() {
    // A species flagged `hops` gets the leaps under the same pose name.
    if (anatomy.hops) return hop();
    const figure = start(anatomy.pace);
    // The paw sweeps from -24 to 24 at an even pace in the first half of the loop, while `lift`
    // keeps it down; it swings back in the second half, raised to -9 at 0.74.
    const stride = beats([0, -24, "even"], [0.5, 24], [0.76, 4]);
    const lift = beats([0, 0], [0.5, 0], [0.74, -9]);
    // Both tracks take the same delay, or the paw would lift during its ground stroke. With 0.6
    // the stroke starts at 0.6 and runs over the loop's end to 0.1.
    const step = (/** @type {number} */ delay) => ({ turn: late(stride, delay), y: late(lift, delay) });
    // The first and fourth legs move together, the second and third half a loop later. That makes
    // two steps a loop, matched by two sways of body and head.
    addProfile(figure, {
      body: { y: sway(2, 2, 0.1), turn: sway(1.2, 2, 0.2) },
      legs: [step(0.1), step(0.6), step(0.6), step(0.1)],
      head: { turn: sway(2.5, 2, 0.25), y: sway(1.2, 2, 0.2), flick: sway(5, 2, 0.35) },
    });
    return figure;
  }

  function lie() {
    const figure = start(3);
    const { root, body } = addLoaf(figure, squash(sway(0.03)));
    addNeck(figure, { on: body, at: [32, -36], turn: -6 }, 50);
    // The head hangs on the root, not on the breathing body, so it needs a rise and fall of its
    // own, 0.05 of a loop behind the breath.
    addHead(figure, {
      on: root,
      at: [32, -36],
      turn: beats([0, 0], [0.4, 3], [0.7, -2]),
      y: late(sway(1.2), 0.05),
      look: { x: beats([0, 5], [0.4, 5], [0.5, -4], [0.8, -4], [0.9, 5]) },
      lids: blink(0.62),
      flick: beats([0, 0], [0.2, 0], [0.24, 12, "rise"], [0.3, 0]),
    });
    return figure;
  }

  /** Rolled up, the tail around it. */
  function sleep() {
    const figure = start(3);
    const root = figure.add({ at: [96, FLOOR], size });
    // Deeper than the 0.022 of `sit`: the height runs from 95 to 105 while the width goes the
    // other way, from 103.5 to 96.5.
    const breath = sway(0.05);
    const ball = blob(
      [-58, 0, 0.6],
      [-66, -28],
      [-46, -56],
      [-6, -64],
      [36, -54],
      [62, -26],
      [58, 0, 0.6],
      [0, 1],
    );
    const body = figure.add({
      on: root,
      size: squash(breath),
      draw: [
        solid(ball, "fur"),
        ...(anatomy.flank ?? []),
        line(curve([-8, -4], [-14, -30], [-34, -36], [-52, -22]), 4),
      ],
    });
    addHead(figure, {
      on: root,
      at: [18, -5],
      share: 88,
      eyes: "shut",
      turn: 9,
      y: late(sway(1.3), 0.05),
      droop: ears.sad / 3,
    });
    addNeck(figure, { on: root, at: [52, -21], turn: -35, size: 75 }, 40);
    figure.add({
      on: root,
      draw: [solid(blob([20, -3], [26, -11], [44, -11], [52, -4], [48, 0], [24, 0]), paws)],
    });
    // The species draws its tail from a place name, so its `addTail` has to know the names passed
    // here, in `onBack` and in `scratch`: `sleep`, `back` and `up`.
    anatomy.addTail(figure, body, "sleep");
    addDreams(figure, 158, 78);
    return figure;
  }

  /** On its back with all paws up. @param {import("./eyes.mjs").Look} eyes */
  function onBack(eyes, seconds = 2.4) {
    const figure = start(seconds);
    const root = figure.add({ at: [anatomy.hops ? 109 : 100, FLOOR], size });
    // Any look but `shut` counts as awake, which gives a wider roll, livelier limbs, a laughing
    // mouth and no dreams.
    const isAwake = eyes !== "shut";
    const roll = sway(isAwake ? 3 : 0.8, 1);
    const body = figure.add({ on: root, at: [24, 0], size: 94, turn: roll });
    anatomy.addTail(figure, body, "back");
    const hind = [
      band(curve([0, 4], [14, -14], [10, -30]), "fur", 17),
      solid(blob([0, -28], [-1, -42], [9, -48], [20, -43], [20, -28], [10, -23]), paws),
    ];
    const fore = [
      band(curve([0, 4], [-2, -12], [8, -22]), "fur", 14),
      solid(blob([2, -18], [4, -30], [14, -32], [21, -24], [16, -14], [8, -13]), paws),
    ];
    const [kick, paddle] = isAwake ? [sway(10, 2), sway(12, 2, 0.2)] : [sway(2, 1), sway(3, 1, 0.2)];
    // Awake, the kick swings twice a loop, so a delay of 0.25 puts this leg exactly opposite its
    // twin. Asleep it swings once, and the same delay is only a quarter of a swing.
    figure.add({ on: body, at: [44, -30], turn: late(kick, 0.25), draw: hind });
    figure.add({ on: body, at: [2, -52], turn: late(paddle, 0.2), draw: fore });
    const trunk = blob([-48, -14], [-42, -44], [-6, -62], [34, -56], [62, -32], [56, -4], [20, 0], [-34, 0]);
    // One hind and one fore limb are added before the trunk and their twins after it, which keeps
    // the trunk between the two pairs.
    figure.add({
      on: body,
      size: squash(sway(isAwake ? 0.02 : 0.05, 1)),
      draw: [
        solid(trunk, "fur"),
        fill(blob([-34, -36], [-4, -54], [30, -48], [46, -32], [16, -22], [-20, -22]), chest),
        shade(trunk, 5, 8, 8),
      ],
    });
    figure.add({ on: body, at: [26, -20], turn: kick, draw: hind });
    addNeck(figure, { on: body, at: [-24, -34], turn: -50 }, 50);
    // Hung on the root and turned against the body's roll: when the body is at 3 the head is at
    // -36.5, and at -3 it is at -27.5.
    addHead(figure, {
      on: root,
      at: [-10, -24],
      share: 82,
      turn: shaped(roll, (value) => -32 - value * 1.5),
      eyes,
      mouth: isAwake ? "laugh" : "smile",
      droop: ears.sad / 2,
      flick: late(sway(isAwake ? 6 : 1), 0.1),
    });
    figure.add({ on: body, at: [-4, -42], turn: paddle, draw: fore });
    if (!isAwake) addDreams(figure, 44, 62);
    return figure;
  }

  /** Its rump in the air, it rakes the ground with both forepaws. */
  function scratch() {
    const figure = start(0.9);
    const root = figure.add({ at: [89, FLOOR], size });
    const effort = sway(2, 2);
    const body = figure.add({ on: root, at: [-40, -30], turn: shaped(effort, (value) => 15 + value) });
    // Cancels the body's offset of [-40, -30], so what hangs here is placed in the root's
    // coordinates yet still turns about that point.
    const hips = figure.add({ on: body, at: [40, 30] });
    anatomy.addTail(figure, hips, "up");
    figure.add({ on: root, at: [-28, -33], draw: leg });
    const rake = {
      turn: beats([0, -38], [0.3, -62, "fall"], [0.5, -30, "even"], [0.85, 0]),
      x: beats([0, 4], [0.3, 0], [0.5, 8], [0.85, -6]),
    };
    const reach = [
      solid(blob([-9, -6], [8, -8], [9, 12], [14, 23], [9, 31], [-7, 30], [-10, 18]), "fur"),
      fill(blob([-7, 21], [8, 19], [12, 25], [8, 29], [-6, 28]), paws),
    ];
    // This forepaw rakes half a loop after the other: its -62 falls at 0.8 instead of 0.3.
    // `effort` swings twice a loop, once for each paw.
    figure.add({ on: root, at: [42, -31], turn: late(rake.turn, 0.5), x: late(rake.x, 0.5), draw: reach });
    figure.add({ on: hips, draw: [solid(barrel, "fur"), ...(anatomy.flank ?? []), shade(barrel, 6, 9, 9)] });
    figure.add({ on: root, at: [-40, -32], draw: leg });
    figure.add({ on: root, at: [30, -31], ...rake, draw: reach });
    addNeck(figure, { on: root, at: [24, -40], turn: 6 }, 50);
    addHead(figure, {
      on: root,
      at: [33, -42],
      share: 88,
      eyes: "sore",
      mouth: "flat",
      turn: shaped(effort, (value) => 4 + value * 1.5),
      look: { x: 5, y: 3 },
      droop: ears.sad / 3,
    });
    addClawMarks(figure, [150, 0], [134, 0.5]);
    return figure;
  }

  /** Throws soil behind itself. */
  function bury() {
    const figure = start(0.9);
    // The stroke from -30 to 40 takes a fifth of the loop, 0.18 seconds. From 0.9 to the loop's
    // end the leg holds still at 8.
    const kick = beats([0, 8], [0.25, -30, "fall"], [0.45, 40], [0.6, 34], [0.9, 8]);
    const { root } = addProfile(figure, {
      body: { at: [10, 0], size: 94, turn: beats([0, 0], [0.25, 2], [0.45, -3], [0.8, 0]) },
      legs: [{ turn: kick }, {}, {}, {}],
      tail: "up",
      head: {
        eyes: "cross",
        mouth: "flat",
        turn: sway(3, 1, 0.1),
        look: { x: -4, y: 2 },
        droop: ears.sad / 3,
      },
    });
    addHeap(figure, root, anatomy.hops ? -58 : -63);
    return figure;
  }

  function eat() {
    // Has to be a key of FOODS: the crumbs read `food.colour`, which would throw for an unknown
    // food.
    const food = FOODS[anatomy.food];
    const figure = start(1.6);
    const { root, body } = addSeat(figure, { breath: squash(sway(0.015, 2)) });
    addForelegs(figure, root);
    addNeck(figure, { on: body, at: [0, -51] });
    // Down is positive: the head dips to 19 twice, at 0.14 and 0.4, then stays higher, between 4
    // and 7, to chew.
    const dip = beats([0, 12], [0.14, 19], [0.26, 12], [0.4, 19], [0.55, 4], [0.65, 7], [0.75, 4], [0.85, 7]);
    // The flick is computed from the dip, so changing one changes both: 19 gives 9.2 and 4 gives
    // -2.8, each 0.06 of a loop later.
    addHead(figure, {
      on: body,
      at: HEAD,
      y: dip,
      eyes: "happy",
      mouth: "chew",
      turn: beats([0, -2], [0.3, 2], [0.6, 3], [0.85, -3]),
      flick: late(
        shaped(dip, (value) => value * 0.8 - 6),
        0.06,
      ),
      droop: ears.happy,
    });
    figure.add({ on: root, at: [0, 0], draw: bowl(food) });
    addCrumbs(figure, food.colour, [76, 168, -22, 16, 0.16, 8], [126, 168, 20, 20, 0.42, 7]);
    return figure;
  }

  function sad() {
    const figure = start(3);
    // The middle of -0.04 keeps the body slumped through the whole breath: its height runs from
    // 94.5 to 97.5 and does not reach 100.
    const { root, body } = addSeat(figure, { breath: squash(sway(0.015, 1, 0, -0.04)), tail: "sad" });
    addForelegs(figure, root);
    addNeck(figure, { on: body, at: [0, -51] });
    const head = addHead(figure, {
      on: body,
      at: [0, -55],
      eyes: "sad",
      mouth: "sad",
      turn: sway(2, 1, 0.1, -4),
      look: { y: 3 },
      droop: ears.sad,
      flick: sway(2, 1, 0.2),
    });
    // Tears hang on the head to move with it and are placed from the eyes: x 30 and y -34 put them
    // at [37, -22] and [-37, -22].
    addTear(figure, head, [eye.x + 7, eye.y + 12], 30);
    addTear(figure, head, [-eye.x - 7, eye.y + 12], 30, 0.5);
    return figure;
  }

  /** In bed with a fever. */
  function sick() {
    const figure = start(2.4);
    const root = figure.add({ at: [100, FLOOR], size: 95 });
    figure.add({
      on: root,
      at: [84, -2],
      turn: sway(4, 1, 0.3),
      draw: [solid(blob([-8, 0], [-8, -20], [2, -27], [12, -20], [12, 0]), paws)],
    });
    addBed(figure, root, squash(sway(0.03)));
    // The root, which also carries the bed, is 95 whatever the species, so the species' size has
    // to enter here: 86 gives a share of about 74.
    const head = addHead(figure, {
      on: root,
      at: [-26, -20],
      share: 86 * (size / 100),
      eyes: "sad",
      mouth: "flat",
      turn: sway(1.5, 1, 0.1, -5),
      lids: blink(0.55),
      droop: ears.sad * 0.8,
    });
    addNeck(figure, { on: root, at: [-28, -20], size: 85 }, 52);
    figure.add({ on: head, draw: [fill(pair(oval(eye.x + 12, eye.y + 17, 20, 12)), "red", 0.4)] });
    figure.add({ on: head, at: [8, -13], turn: sway(4, 2), draw: thermometer() });
    return figure;
  }

  /** Shows its back. */
  function sulk() {
    const figure = start(2.8);
    // One sigh a loop: the height rises to 105 at 0.42, when the head's turn peaks too, and sinks
    // to 96 at 0.55.
    const huff = beats([0, 0], [0.3, 0], [0.42, 0.05], [0.55, -0.04], [0.7, 0]);
    const { body } = addSeat(figure, { breath: squash(huff), isSeenFromBehind: true });
    addNeck(figure, { on: body, at: [0, -55] }, 56, true);
    addHead(figure, {
      on: body,
      at: [0, -60],
      isSeenFromBehind: true,
      turn: beats([0, 5], [0.3, 5], [0.42, 9], [0.6, 3]),
      droop: ears.sad * 0.6,
      flick: beats([0, 0], [0.5, 0], [0.55, 10], [0.62, 0]),
    });
    addGrumble(figure, 181, 26);
    return figure;
  }

  // Poses are functions, so each call builds a new figure. `onBack` is handed out as well because
  // `posesOfTwo` calls it with other arguments than `belly` does.
  return {
    poses: { sit, purr, walk, lie, sleep, belly: () => onBack("happy"), scratch, bury, eat, sad, sick, sulk },
    body,
    onBack,
  };
}

/** Poses of young ones that have a body of their own for each sex; they sleep on their backs. @param {ReturnType<typeof furry>} boy @param {ReturnType<typeof furry>} girl */
export function posesOfTwo(boy, girl) {
  // Without `belly` here, a species needs another pose's file for it; the kitten names `sleep` in
  // `alike`.
  const { belly: _, ...poses } = boy.poses;
  return Object.fromEntries(
    Object.keys(poses).map((pose) => [
      pose,
      (/** @type {"m" | "f"} */ sex) => {
        const pet = sex === "f" ? girl : boy;
        // The curled-up `sleep` is passed over for the one on its back, slowed from 2.4 to 3
        // seconds.
        return pose === "sleep" ? pet.onBack("shut", 3) : pet.poses[/** @type {"sit"} */ (pose)]();
      },
    ]),
  );
}
