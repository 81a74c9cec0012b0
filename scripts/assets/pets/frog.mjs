/** The frog: a wide smile between two eyes that stand on top of the head. */
import { band, bending, FLOOR, fill, line, mirrored, solid } from "./figure.mjs";
import { addHead, addNeck, addProfile, addRest, addSeat, arm, arms, palette, start } from "./frog-body.mjs";
import { text } from "./manifest.mjs";
import { beats, blink, flow, late, shaped, squash, sway } from "./motion.mjs";
import { blob, curve, oval, pair, twin } from "./paths.mjs";
import {
  addBed,
  addClawMarks,
  addDreams,
  addGrumble,
  addHeap,
  addHearts,
  addTear,
  thermometer,
} from "./things.mjs";

const breathing = squash(sway(0.025, 1, 0.1));

/**
 * Arms hang on the root and stay put, while neckwear and head ride on the breathing body. The
 * pupils glance 4 to the right from 0.5 to 0.8 of the loop, which is frames 39 to 62.4 of 78.
 */
function sit() {
  const figure = start(2.6);
  const { root, body } = addSeat(figure, { size: breathing });
  figure.add({ on: root, draw: arms });
  addNeck(figure, { on: body, at: [0, -54] });
  addHead(figure, {
    on: body,
    at: [0, -58],
    turn: sway(2, 1, 0.2),
    lids: blink(0.42, 0.86),
    look: { x: beats([0, 0], [0.45, 0], [0.5, 4], [0.8, 4], [0.88, 0]) },
  });
  return figure;
}

/** Croaks: the throat swells twice. */
function purr() {
  // One track drives the body, the throat and the neckwear, so they keep in step. It peaks at 1
  // and again at 0.7. It starts at 0.9 because the first swell already begins at the end of the
  // round before, after the 0 at 0.78.
  const figure = start(1.5);
  const croak = beats([0, 0.9, "even"], [0.22, 1], [0.4, 0], [0.5, 0.1], [0.64, 0.7], [0.78, 0]);
  const lift = { keys: croak.keys.map(([when, value, easing]) => [when, value * 0.03, easing]) };
  const { root, body } = addSeat(figure, { size: squash(/** @type {Track} */ (lift)) });
  figure.add({ on: root, draw: arms });
  const head = addHead(figure, {
    on: body,
    at: [0, -62],
    eyes: "happy",
    mouth: "calm",
    turn: sway(2.5, 1, 0.1),
  });
  const sac = twin([0, -13], [24, -11], [34, 3], [22, 17], [0, 21]);
  // The throat grows more in height than in width: a croak of 0 gives 66 by 45 percent, 0.7 gives
  // 92.6 by 88.4, and 1 gives 104 by 107. It is added after the head to lie over the chin.
  figure.add({
    on: head,
    at: [0, -7],
    draw: [solid(sac, "skin"), fill(sac, "glint", 0.5), fill(oval(-13, -2, 11, 8), "glint", 0.8)],
    size: {
      keys: croak.keys.map(([when, value, easing]) => [when, [66 + 38 * value, 45 + 62 * value], easing]),
    },
  });
  // The full throat pushes the neckwear down by 9, from -50 to -41.
  addNeck(figure, {
    on: body,
    at: [0, -50],
    y: { keys: croak.keys.map(([when, value, e]) => [when, 9 * value, e]) },
  });
  addHearts(figure, [172, 66], [26, 84]);
  return figure;
}

/** Goes in small leaps. */
function walk() {
  const figure = start(0.8);
  // Up is negative. The frog stays on the ground until 0.2, is highest at 0.48 and lands at 0.76;
  // the other tracks of this pose are timed against these moments.
  const leap = beats([0, 0], [0.2, 0, "rise"], [0.48, -20, "fall"], [0.76, 0]);
  // It crouches at 0.2 just before take-off, stretches on the way up, and sinks deepest at 0.87,
  // after the landing.
  const stretched = beats([0, 0], [0.2, -0.07], [0.34, 0.06], [0.6, 0.02], [0.78, 0], [0.87, -0.09]);
  addProfile(figure, {
    body: {
      y: leap,
      size: squash(stretched),
      turn: beats([0, 0], [0.2, 3], [0.36, -9], [0.66, 5], [0.82, 2]),
    },
    leg: { turn: beats([0, 0], [0.2, -6], [0.38, 38], [0.7, -8], [0.84, 0]) },
    shin: { turn: beats([0, 0], [0.2, 4], [0.36, 34], [0.52, 48], [0.76, 0]) },
    arm: { turn: beats([0, 0], [0.2, 8], [0.45, 48], [0.66, -24], [0.8, 0]) },
    head: {
      turn: late(beats([0, 0], [0.2, 4], [0.4, -5], [0.7, 5]), 0.06),
      look: { x: 3 },
    },
  });
  return figure;
}

/**
 * The eyes lead and the head follows: the pupils cross from 3 to -3 between 0.3 and 0.4, while the
 * head holds its turn until 0.55.
 */
function lie() {
  const figure = start(3);
  addRest(
    figure,
    { size: squash(sway(0.04)) },
    {
      mouth: "calm",
      turn: beats([0, 0], [0.3, 3], [0.55, 3], [0.85, -2]),
      lids: blink(0.7),
      look: { x: beats([0, 3], [0.3, 3], [0.4, -3], [0.75, -3], [0.82, 3]), y: 4 },
    },
  );
  return figure;
}

function sleep() {
  const figure = start(3);
  const breath = sway(0.06);
  // The head isn't on the breathing body, so it gets a small `y` movement of its own, set slightly
  // behind the breath.
  const { head } = addRest(
    figure,
    { size: squash(breath) },
    {
      eyes: "shut",
      mouth: "calm",
      turn: -4,
      y: late(sway(1.5), 0.05),
    },
  );
  // A bubble at the right nostril, which is drawn at [6, -48]. Its circle lies up and to the right
  // of the joint's zero, which is about on its rim, so it swells out of the nostril and doesn't
  // grow around its own middle.
  figure.add({
    on: head,
    at: [8, -47],
    size: beats([0, [60, 60]], [0.3, [110, 110]], [0.78, [20, 20]]),
    draw: [
      fill(oval(9, -9, 24), "water", 0.55),
      line(oval(9, -9, 24), 2.5, "deepsky", 0.8),
      fill(oval(4, -14, 6), "shine"),
    ],
  });
  addDreams(figure, 152, 74);
  return figure;
}

/** On its back, patting its belly. */
function belly() {
  const figure = start(2);
  const root = figure.add({ at: [100, FLOOR] });
  const roll = sway(2.5, 1, 0.1);
  // The body rolls on its own joint. The head hangs on the root, so it doesn't inherit that roll.
  const body = figure.add({ on: root, at: [20, 0], turn: roll });
  // Zero is the hip. Both legs share this drawing: one is added before the trunk and lies behind
  // it, the other after it.
  const leg = [
    band(curve([0, 0], [20, -16], [8, -36]), "skin", 15),
    solid(blob([-6, -34], [-8, -46], [2, -58], [10, -52], [20, -58], [24, -46], [18, -35]), "skin"),
  ];
  const kick = sway(11, 2);
  figure.add({ on: body, at: [42, -26], turn: late(kick, 0.25), draw: leg });
  figure.add({
    on: body,
    size: squash(sway(0.03, 1)),
    draw: [
      solid(
        blob([-46, -20], [-36, -52], [0, -68], [38, -58], [62, -32], [54, -6], [20, 0], [-30, 0]),
        "skin",
      ),
      fill(blob([-32, -42], [0, -61], [34, -52], [48, -34], [20, -24], [-16, -26]), "glint", 0.55),
    ],
  });
  figure.add({ on: body, at: [22, -18], turn: kick, draw: leg });
  addNeck(figure, { on: body, at: [-24, -34], turn: -45 }, 54);
  // The head turns against the body: a roll of 2.5 gives -38.5, a roll of -2.5 gives -33.5.
  addHead(figure, {
    on: root,
    at: [-9, -25],
    size: 74,
    turn: shaped(roll, (value) => -36 - value),
    eyes: "happy",
    mouth: "laugh",
  });
  figure.add({
    on: body,
    at: [-8, -42],
    turn: sway(13, 4, 0, 6),
    draw: [
      band(curve([0, 0], [10, -17], [28, -18]), "skin", 12, 4.5),
      solid(blob([24, -24], [36, -27], [44, -20], [40, -10], [28, -9]), "skin", 4.5),
    ],
  });
  return figure;
}

/** Rakes the ground with both hands. */
function scratch() {
  const figure = start(0.9);
  // The effort repeats after half a loop, because the two hands rake half a loop apart.
  const effort = beats([0, -0.05], [0.25, 0.01], [0.5, -0.05], [0.75, 0.01]);
  const { root, body } = addSeat(figure, { size: squash(effort) });
  addNeck(figure, { on: body, at: [0, -54] });
  addHead(figure, {
    on: body,
    at: [0, -54],
    turn: beats([0, -5], [0.5, 5]),
    eyes: "sore",
    mouth: "flat",
  });
  // The hand lifts to -20 at 0.4, drops fast to -2 at 0.5, then drags on down to 6. Unlike in
  // `sit`, the arms are added after the head and pass in front of it.
  const rake = beats([0, 3], [0.2, -16], [0.4, -20, "fall"], [0.5, -2], [0.85, 6]);
  figure.add({ on: root, at: [5, 4], draw: arm, y: rake, x: late(sway(5), 0.1) });
  figure.add({ on: root, at: [-5, 4], draw: mirrored(arm), y: late(rake, 0.5), x: late(sway(5), 0.1) });
  // The marks lie 26 to either side of the middle at 100, and their 0 and 0.5 match the delays of
  // the right and the left arm.
  addClawMarks(figure, [126, 0], [74, 0.5]);
  return figure;
}

/** Throws soil behind itself with its hind leg. */
function bury() {
  const figure = start(0.9);
  // The leg swings forward to -22, then kicks back to 30. The shin adds 0.6 of that a little
  // later, 18 at the peak, so the foot whips after the thigh.
  const kick = beats([0, 0], [0.25, -22, "fall"], [0.45, 30], [0.6, 26], [0.9, 0]);
  const { root } = addProfile(figure, {
    body: { at: [12, 0], turn: beats([0, 0], [0.25, 2], [0.45, -4], [0.8, 0]) },
    leg: { turn: kick, y: beats([0, 0], [0.25, 0], [0.45, -9], [0.6, -8], [0.9, 0]) },
    shin: {
      turn: late(
        shaped(kick, (value) => value * 0.6),
        0.05,
      ),
    },
    head: { mouth: "flat", brow: [1, -9], turn: sway(3, 1, 0.1), look: { x: -4, y: 3 } },
  });
  addHeap(figure, root, -68);
  return figure;
}

/** Catches a fly with its tongue. */
function eat() {
  const figure = start(3.2);
  // The body stays still until 0.42, then the swallowing runs through it in waves that fade out by
  // 0.88.
  const gulp = beats(
    [0, 0],
    [0.42, 0],
    [0.47, 0.05],
    [0.55, -0.05],
    [0.63, 0.02],
    [0.71, -0.03],
    [0.79, 0.02],
    [0.88, 0],
  );
  const { root, body } = addSeat(figure, { size: squash(gulp) });
  figure.add({ on: root, draw: arms });
  addNeck(figure, { on: body, at: [0, -54] });
  // The two mouths swap in one step at 0.5, after the tongue is back in at 0.46. Holding the
  // values avoids a blend in which both would show.
  const gone = beats([0, 100, "hold"], [0.5, 0, "hold"]);
  const head = addHead(figure, {
    on: body,
    at: [0, -58],
    turn: beats([0, 3], [0.2, 5], [0.36, 8], [0.44, 2], [0.6, -3], [0.8, 0]),
    lids: blink(0.46),
    look: {
      x: beats([0, 5], [0.4, 5], [0.6, 0], [0.85, 0]),
      y: beats([0, -2], [0.4, -3], [0.6, 2], [0.85, 2]),
    },
    mouth: [
      ["laugh", gone],
      ["smile", beats([0, 0, "hold"], [0.5, 100, "hold"])],
    ],
  });
  const tongue = beats([0, 0], [0.34, 0, "fall"], [0.38, 1, "even"], [0.4, 1], [0.46, 0]);
  // With `far` at 0 the three points lie at x = 0; at 1 the tip is at [70, -66]. Leaving out the
  // head's turn and the squash, that is 100 + 70 = 170 and 198 - 58 - 66 = 74 on the canvas, close
  // to the fly at [176, 72].
  const path = bending(tongue, (far) =>
    curve([0, -18], [20 * far, -12 - 6 * far], [70 * far, -18 - 48 * far]),
  );
  // Even a tongue of no reach would show as a short band, so it is hidden outside its strike. It
  // appears at frame 32.2 of 96, just before it moves at 32.6, and goes at 44.6, just after its
  // return at 44.2.
  figure.add({
    on: head,
    opacity: beats([0, 0, "hold"], [0.335, 100, "hold"], [0.465, 0, "hold"]),
    draw: [band(path, "mouth", 7, 3.5)],
  });
  // The buzzing stops at 0.4, when the tongue starts to pull back.
  const buzz = flow((time) => (time < 0.4 ? Math.sin(time * 40) * 5 : 0), 16);
  // The fly is dragged 66 to the left with the tongue and vanishes at 0.455, just before it
  // arrives. Its jump from -66 to 14 at 0.95 happens while it is hidden; then it fades in and
  // glides back to its start.
  figure.add({
    at: [176, 72],
    x: beats([0, 0], [0.12, 6], [0.25, -6], [0.38, 0], [0.46, -66], [0.9, -66, "hold"], [0.95, 14, "rise"]),
    y: buzz,
    opacity: beats([0, 100, "hold"], [0.455, 0, "hold"], [0.95, 0]),
    draw: [
      solid([oval(-8, -9, 15, 11), oval(8, -9, 15, 11)], "shine", 3, "dream"),
      solid(oval(0, 1, 17, 14), "dream", 4, "deepsoil"),
    ],
  });
  return figure;
}

/**
 * The head sits at -51, 7 lower than in `sit`, and the lids slope down towards the outside.
 */
function sad() {
  const figure = start(3);
  const { root, body } = addSeat(figure, { size: squash(sway(0.015, 1, 0, -0.05)) });
  figure.add({ on: root, draw: arms });
  addNeck(figure, { on: body, at: [0, -54] });
  const head = addHead(figure, {
    on: body,
    at: [0, -51],
    turn: sway(2, 1, 0.1, -3),
    mouth: "sad",
    brow: [-17, -3],
    look: { y: 4 },
  });
  addTear(figure, head, [46, -62], 46);
  addTear(figure, head, [-46, -62], 46, 0.5);
  return figure;
}

/** In bed with a fever. */
function sick() {
  const figure = start(2.4);
  // All of the scene hangs on this joint, so its size shrinks frog and bed together. The foot is
  // added before the bed and lies behind it, the head after it and in front.
  const root = figure.add({ at: [100, FLOOR], size: 95 });
  figure.add({
    on: root,
    at: [84, -2],
    turn: sway(4, 1, 0.3),
    draw: [solid(blob([-4, 0], [-6, -20], [2, -32], [8, -22], [14, -24], [13, -12], [12, 0]), "skin")],
  });
  addBed(figure, root, squash(sway(0.03)));
  const head = addHead(figure, {
    on: root,
    at: [-33, -19],
    size: 84,
    mouth: "flat",
    brow: [-16, -3],
    turn: sway(1.5, 1, 0.1, -4),
    lids: blink(0.55),
    look: { y: 4 },
  });
  addNeck(figure, { on: root, at: [-33, -16], size: 85 }, 56);
  // Thermometer and flush hang on the head and follow its turn. The flush is larger than the usual
  // cheeks and covers them.
  figure.add({ on: head, at: [14, -21], turn: sway(4, 2), draw: thermometer() });
  figure.add({ on: head, draw: [fill(pair(oval(48, -28, 24, 15)), "red", 0.4)] });
  return figure;
}

/** Shows its back. */
function sulk() {
  const figure = start(2.8);
  const huff = beats([0, 0], [0.3, 0], [0.42, 0.05], [0.55, -0.04], [0.7, 0]);
  const { body } = addSeat(figure, { size: squash(huff) }, true);
  addNeck(figure, { on: body, at: [0, -55] }, 68, true);
  // The head turns furthest, to 8, at 0.42, the same moment the body heaves up.
  const neck = { on: body, at: [0, -58], turn: beats([0, 5], [0.3, 5], [0.42, 8], [0.6, 3]) };
  addHead(figure, { ...neck, isSeenFromBehind: true });
  addGrumble(figure, 176, 34);
  return figure;
}

/** @type {import("./manifest.mjs").Species} */
export const frog = {
  species: "frog",
  name: text("Лягушка", "Frog", "개구리"),
  defaultName: text("Квак", "Hopper", "개굴이"),
  defaultNameOfGirls: text("Квакуша", "Lily", "연이"),
  tap: text(
    "{name} квакает от радости — +1 к вайбу",
    "{name} croaks with joy: +1 vibe",
    "{name}: 신나게 개굴거립니다 — 바이브 +1",
  ),
  sounds: { tap: "synth:croak" },
  speed: 32,
  palette,
  coats: {
    green: [text("Зелёный", "Green", "초록")],
    blue: [
      text("Голубой", "Blue", "파랑"),
      { ink: "#1B3F6E", skin: "#6CC0F5", spot: "#3D8FDC", eye: "#1B3F6E" },
    ],
    gold: [
      text("Золотой", "Gold", "금색"),
      { ink: "#6E4312", skin: "#FFD55E", spot: "#F2A52E", eye: "#5A3510" },
    ],
    pink: [
      text("Розовый", "Pink", "분홍"),
      { ink: "#7C2F52", skin: "#FFB0CB", spot: "#F283AC", eye: "#6B2546", mouth: "#EE5C86" },
    ],
    lilac: [
      text("Сиреневый", "Lilac", "연보라"),
      { ink: "#49307C", skin: "#CBB0F7", spot: "#A07FE3", eye: "#3E2770" },
    ],
    toad: [
      text("Жаба", "Toad", "두꺼비"),
      { ink: "#46321E", skin: "#BFA177", spot: "#8C6C49", eye: "#3A2816", mouth: "#DE8570" },
    ],
    albino: [
      text("Альбинос", "Albino", "알비노"),
      { ink: "#8C5A60", skin: "#FFF1EA", spot: "#FFCFC6", eye: "#D2405E", mouth: "#F58A97" },
    ],
    night: [
      text("Ночной", "Night", "밤빛"),
      {
        ink: "#141B38",
        skin: "#4B5F96",
        spot: "#2F3F70",
        glint: "#D9E4FF",
        eye: "#141B38",
        mouth: "#F08BB0",
      },
    ],
  },
  wears: {
    hat: { sex: ["m"], default: true },
    flower: { sex: ["f"], default: true },
    crown: {},
    beads: { sex: ["f"], default: true },
    bow_tie: { sex: ["m"] },
  },
  poses: { sit, purr, walk, lie, sleep, belly, scratch, bury, eat, sad, sick, sulk },
};
