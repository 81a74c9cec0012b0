/*
 * Paints single frames of four small films, each as a function of the sheet and the time. A frame
 * starts with a new sheet and a fixed seed, and nothing is kept between frames, so they can be
 * asked for in any order. This holds together only while the number and order of random draws do
 * not depend on the time; otherwise things would jump from frame to frame. Within a film, things
 * are painted from back to front, and later ones cover earlier ones.
 */
import {
  between,
  blend,
  clear,
  cloud,
  disc,
  fillAll,
  glow,
  mix,
  pine,
  ridge,
  type Sheet,
  shape,
  skyline,
  startSheet,
} from "./brush";
import { cat } from "./scenes";

/** Each frame is painted anew from the same numbers; only `t`, in seconds, moves things. */
type Film = (sheet: Sheet, t: number) => void;

/** Where something stands that passes by again and again. */
const passing = (start: number, speed: number, t: number, width: number): number =>
  ((((start - speed * t) % width) + width) % width) - width * 0.1;

/** A minute at the window of a suburban train, from the afternoon into the sunset. */
const road: Film = (sheet, t) => {
  const { ctx, w, h } = sheet;
  // Dusk is complete at 55 seconds and holds from there; at 27.5 seconds it is half way.
  const late = Math.min(1, t / 55);
  const sky = [
    mix("#5d9fd8", "#3d3b72", late),
    mix("#bfe0f0", "#c8648a", late),
    mix("#f6efd8", "#ffb070", late),
  ];
  fillAll(sheet, blend(sheet, [0, 0, 0, h * 0.7], sky));
  const sunY = h * (0.25 + late * 0.3);
  glow(sheet, w * 0.68, sunY, h * 0.8, "#fff0c8", 0.8);
  disc(sheet, w * 0.68, sunY, h * 0.055, "#fff6dc");
  // Clouds wrap over 1.4 widths, from 0.14 of a width left of the picture to 0.26 right of it, so
  // the jump back happens mostly out of sight.
  for (let i = 0; i < 4; i++) {
    cloud(
      sheet,
      passing(i * w * 0.37, 2 + i, t, w * 1.4),
      h * (0.14 + i * 0.06),
      h * 0.13,
      mix("#ffffff", sky[2]!, 0.4),
      0.6,
    );
  }
  const dark = (colour: string) => mix(colour, "#251c38", late * 0.7);
  // The skyline is passed by hand to reach the shift after it. Shifts of 0.02, 0.07 and 0.35
  // heights a second make nearer land run faster, which gives depth.
  ridge(sheet, { at: 0.58, swing: 0.035, rough: 0.5, fill: dark("#9fbfc4") }, skyline(sheet, 0.5), t * 0.02);
  ridge(sheet, { at: 0.66, swing: 0.03, rough: 0.4, fill: dark("#7fa878") }, skyline(sheet, 0.4), t * 0.07);
  for (let i = 0; i < 14; i++) {
    const size = h * between(sheet, 0.14, 0.24);
    // At 0.16 of a width a second over 1.3 widths, a pine comes back after about 8 seconds.
    pine(sheet, passing(sheet.random() * w * 1.3, w * 0.16, t, w * 1.3), h * 0.74, size, dark("#4b7a5c"));
  }
  for (let i = 0; i < 3; i++) {
    const x = passing(w * (0.2 + i * 0.5), w * 0.2, t, w * 1.6);
    const size = h * 0.1;
    ctx.fillStyle = dark(["#e0b070", "#a9c0cc", "#cf8a70"][i]!);
    ctx.fillRect(x, h * 0.76 - size * 0.7, size, size * 0.7);
    shape(
      sheet,
      [
        [x - size * 0.12, h * 0.76 - size * 0.66],
        [x + size / 2, h * 0.76 - size * 1.15],
        [x + size * 1.12, h * 0.76 - size * 0.66],
      ],
      dark("#8a4234"),
    );
    // Lamps go on once `late` passes one half, after 27.5 seconds.
    ctx.fillStyle = late > 0.5 ? "#ffd98a" : "#dff0f6";
    ctx.fillRect(x + size * 0.34, h * 0.76 - size * 0.5, size * 0.3, size * 0.26);
  }
  ridge(sheet, { at: 0.78, swing: 0.012, rough: 0.3, fill: dark("#8fb35a") }, skyline(sheet, 0.3), t * 0.35);
  for (let i = 0; i < 9; i++) {
    const x = passing(sheet.random() * w * 1.5, w * 0.55, t, w * 1.5);
    disc(sheet, x, h * 0.9, h * between(sheet, 0.06, 0.12), dark("#5d8a48"), h * 0.07);
  }
  const pole = passing(0, w * 0.9, t, w * 2.6);
  ctx.fillStyle = clear(dark("#5a4a40"), 0.85);
  ctx.fillRect(pole, 0, w * 0.022, h);
  ctx.fillStyle = clear("#2a2430", 0.5);
  // The wires swing with the period of the pole, 2.6 / 0.9 or about 2.9 seconds, so they sag once
  // for each pole that passes.
  for (const y of [0.12, 0.17])
    ctx.fillRect(0, h * (y + 0.012 * Math.cos(((t * 0.9) / 2.6) * Math.PI * 2)), w, 1);
  // the window itself
  ctx.fillStyle = "#2b3038";
  ctx.beginPath();
  ctx.rect(0, 0, w, h);
  ctx.roundRect(w * 0.025, h * 0.04, w * 0.95, h * 0.9, h * 0.09);
  // The path holds the whole picture and a rounded opening. The even-odd rule fills what lies
  // inside only one of them, so the landscape stays visible in the opening.
  ctx.fill("evenodd");
};

/** Evening waves and a boat. */
const waves: Film = (sheet, t) => {
  const { ctx, w, h } = sheet;
  const sky = ["#2f3a78", "#b85c80", "#ffb070"];
  fillAll(sheet, blend(sheet, [0, 0, 0, h * 0.6], sky));
  glow(sheet, w * 0.4, h * 0.5, h * 0.8, "#ffe2ae", 0.8);
  disc(sheet, w * 0.4, h * 0.5, h * 0.075, "#fff0cc");
  const horizon = h * 0.56;
  ctx.fillStyle = blend(sheet, [0, horizon, 0, h], ["#a8607c", "#3a3560", "#1b1c3c"]);
  ctx.fillRect(0, horizon, w, h);
  for (let i = 0; i < 150; i++) {
    // The power crowds sparks towards the horizon: a draw of 0.5 becomes 0.38.
    const down = sheet.random() ** 1.4;
    const shine = 0.5 + 0.5 * Math.sin(t * between(sheet, 1.5, 4) + i);
    // Two draws minus one lie between -1 and 1 and gather around 0, so the glitter is densest
    // below the sun and widens towards the viewer.
    const x = w * 0.4 + (sheet.random() + sheet.random() - 1) * w * (0.04 + down * 0.3) + Math.sin(t + i) * 2;
    disc(
      sheet,
      x,
      horizon + down * (h - horizon),
      (2 + down * 20) * shine,
      clear("#ffe0b0", 0.6 * shine),
      0.6 + down * 2,
    );
  }
  const [x, y, size] = [w * (0.68 - t * 0.012), horizon + h * (0.05 + 0.006 * Math.sin(t * 1.9)), h * 0.16];
  // The boat is drawn around its own origin so that it rocks about that point. Without the
  // restore, the waves in front would be moved and tilted with it.
  ctx.save();
  ctx.translate(x, y);
  ctx.rotate(0.03 * Math.sin(t * 1.4));
  shape(
    sheet,
    [
      [0, -size * 1.4],
      [size * 0.62, -size * 0.1],
      [0, -size * 0.1],
    ],
    "#fff4e2",
  );
  shape(
    sheet,
    [
      [-size * 0.06, -size * 1.1],
      [-size * 0.4, -size * 0.1],
      [-size * 0.06, -size * 0.1],
    ],
    "#e8b8a8",
  );
  shape(
    sheet,
    [
      [-size * 0.5, -size * 0.03],
      [size * 0.6, -size * 0.03],
      [size * 0.4, size * 0.15],
      [-size * 0.36, size * 0.15],
    ],
    "#241c34",
  );
  ctx.restore();
  for (let row = 0; row < 3; row++) {
    ridge(
      sheet,
      {
        at: 0.86 + row * 0.055,
        swing: 0.012,
        rough: 0.3,
        fill: clear(["#4a4478", "#35305f", "#201e44"][row]!, 0.85),
      },
      skyline(sheet, 0.3),
      t * (0.12 + row * 0.08),
    );
  }
};

/** The cat watches the snow. */
const snow: Film = (sheet, t) => {
  const { ctx, w, h } = sheet;
  fillAll(sheet, blend(sheet, [0, 0, 0, h * 0.85], ["#7f9cc4", "#cfdcec", "#f6e6e2"]));
  for (let i = 0; i < 7; i++)
    pine(
      sheet,
      w * sheet.random(),
      h * 0.83,
      h * between(sheet, 0.18, 0.34),
      mix("#6f8ba6", "#ffffff", sheet.random() * 0.4),
    );
  for (let i = 0; i < 90; i++) {
    const size = between(sheet, 0.8, 3);
    // Bigger flakes fall faster: size 2 covers a tenth of the height in a second. They wrap at
    // 0.86 of the height, behind the sill that is painted later from 0.82 down.
    const y = (sheet.random() * h + t * size * h * 0.05) % (h * 0.86);
    disc(sheet, w * sheet.random() + Math.sin(t * 1.3 + i) * 5, y, size, clear("#ffffff", 0.9));
  }
  ctx.fillStyle = "#f4efe6";
  for (const x of [0, w * 0.46, w * 0.93]) ctx.fillRect(x, 0, w * 0.07, h);
  ctx.fillRect(0, h * 0.24, w, h * 0.022);
  ctx.fillRect(0, h * 0.82, w, h);
  disc(sheet, w * 0.5, h * 0.85, w * 0.3, clear("#6a5040", 0.25), h * 0.012);
  cat(sheet, w * 0.5, h * 0.85, w * 0.62, "#d98a45", Math.sin(t * 2.1));
};

/** A short loop: the cat has heard the word "pie". */
const joy: Film = (sheet, t) => {
  const { ctx, w, h } = sheet;
  fillAll(sheet, "#ffe1c4");
  const beat = t * Math.PI * 2;
  // The absolute value gives two hops a second while the tail swings once, so the film repeats
  // after one whole second.
  const hop = Math.abs(Math.sin(beat)) * h * 0.06;
  disc(sheet, w / 2, h * 0.9, w * (0.28 - hop * 0.0012), "#f2c39c", h * 0.025);
  cat(sheet, w / 2, h * 0.9 - hop, h * 0.62, "#3a3440", Math.sin(beat));
  for (const side of [-1, 1]) {
    disc(sheet, w / 2 + side * h * 0.05, h * 0.38 - hop, h * 0.024, "#ffe27a", h * 0.03);
    disc(sheet, w / 2 + side * h * 0.05, h * 0.38 - hop, h * 0.009, "#241c28", h * 0.024);
  }
  disc(sheet, w / 2, h * 0.42 - hop, h * 0.012, "#f08a8a", h * 0.008);
  for (let i = 0; i < 3; i++) {
    const rise = (t + i / 3) % 1;
    // A heart is invisible at both ends of its rise, which hides the jump back to the bottom.
    ctx.globalAlpha = Math.sin(rise * Math.PI);
    const [x, y, size] = [w * [0.14, 0.84, 0.26][i]!, h * (0.6 - rise * 0.45), h * 0.05];
    for (const side of [-1, 1]) disc(sheet, x + side * size * 0.42, y, size * 0.5, "#f2686a");
    shape(
      sheet,
      [
        [x - size * 0.86, y + size * 0.22],
        [x + size * 0.86, y + size * 0.22],
        [x, y + size * 1.15],
      ],
      "#f2686a",
    );
    // There is no save around the hearts, so the opacity has to be set back by hand.
    ctx.globalAlpha = 1;
  }
};

/**
 * The allowed names come from these keys, so a film added here can be asked for at once.
 */
const FILMS = { road, waves, snow, joy };
export type FilmName = keyof typeof FILMS;

export function paintFrame(name: FilmName, t: number, w: number, h: number): HTMLCanvasElement {
  const sheet = startSheet(w, h, 7);
  FILMS[name](sheet, t);
  return sheet.canvas;
}
