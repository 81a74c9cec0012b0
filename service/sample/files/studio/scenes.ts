/*
 * Paints still pictures, choosing one of twelve scenes by number and darkening its edges
 * afterwards. Most scenes pick an hour of the day, let one function paint the sky, and use the
 * colours it returns to tint hills, water and walls so that they match. Everything is painted from
 * back to front on one sheet, so the order of calls decides what covers what. All chance comes
 * from the sheet's single sequence, so an added, removed or moved draw changes whatever is drawn
 * by chance after it. The sitting cat is also lent to other callers.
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
  oneOf,
  pine,
  ridge,
  type Sheet,
  shape,
  skyline,
} from "./brush";

/** An hour of the day: the sky from above to the horizon, what shines, hills from far to near. */
interface Light {
  /**
   * At least two colours, because blend spaces them evenly. Scenes also take the last one as the
   * tint of haze and clouds.
   */
  sky: readonly string[];
  sun: string;
  /**
   * Share of the height measured from the top, so 0.2 is a high sun and 0.55 a low one.
   */
  sunAt: number;
  far: string;
  near: string;
  /**
   * Brings stars and a crescent, and weakens the glow and the clouds.
   */
  isNight?: boolean;
}

/**
 * `satisfies` checks each entry but keeps the exact keys, and Hour is made from those. A misspelt
 * hour in a scene's list then fails to compile.
 */
const LIGHTS = {
  dawn: {
    sky: ["#7fa3cf", "#d9c9d8", "#ffdcc0"],
    sun: "#fff0d6",
    sunAt: 0.5,
    far: "#b9b6cf",
    near: "#3f5a63",
  },
  day: {
    sky: ["#4b94d6", "#9fcdee", "#e9f4f4"],
    sun: "#fffbe6",
    sunAt: 0.2,
    far: "#a9c6d8",
    near: "#3c7a52",
  },
  golden: {
    sky: ["#6d9fc9", "#f2d3a0", "#ffc37a"],
    sun: "#fff3cf",
    sunAt: 0.42,
    far: "#d8ad8c",
    near: "#5a5a34",
  },
  sunset: {
    sky: ["#3d3b72", "#b85c80", "#ff9a62", "#ffd08a"],
    sun: "#ffe9b8",
    sunAt: 0.55,
    far: "#a8607c",
    near: "#2a2440",
  },
  dusk: {
    sky: ["#1f2a55", "#4d5a94", "#b98aa8"],
    sun: "#f6dfe4",
    sunAt: 0.3,
    far: "#5b638f",
    near: "#161c33",
  },
  night: {
    sky: ["#070d24", "#16244b", "#31487a"],
    sun: "#f3f1da",
    sunAt: 0.22,
    far: "#24365f",
    near: "#060a18",
    isNight: true,
  },
  winter: {
    sky: ["#8fb2d4", "#cfdfee", "#f7e9e6"],
    sun: "#fff6ec",
    sunAt: 0.4,
    far: "#b8cadd",
    near: "#6f8ba6",
  },
} satisfies Record<string, Light>;
type Hour = keyof typeof LIGHTS;

function crescent({ ctx }: Sheet, x: number, y: number, size: number, colour: string): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.arc(x, y, size, 0.3, Math.PI + 0.9);
  // The curve ends at 0.955 and 0.295 of the size, the cosine and sine of 0.3. That is where the
  // arc began, so the outline closes without a visible seam.
  ctx.bezierCurveTo(
    x + size * 0.1,
    y + size * 0.1,
    x + size * 0.5,
    y + size * 0.5,
    x + size * 0.955,
    y + size * 0.295,
  );
  ctx.fill();
}

/**
 * Fills the whole sheet, so a scene has to call it before painting anything else. `horizon` is the
 * share of the height where the last colour is reached; below it that colour simply goes on.
 */
function sky(sheet: Sheet, hour: Hour, horizon = 0.7): Light {
  // Widening to Light lets `isNight` be read for any hour, though only night spells it out.
  const light: Light = LIGHTS[hour];
  const { w, h } = sheet;
  fillAll(sheet, blend(sheet, [0, 0, 0, h * horizon], light.sky));
  const [x, y, size] = [w * between(sheet, 0.18, 0.82), h * light.sunAt, h * (light.isNight ? 0.035 : 0.05)];
  if (light.isNight) {
    for (let i = 0; i < 220; i++) {
      // Cubing makes most stars faint: a draw of 0.5 gives 0.125, and only draws near 1 come out
      // large and bright.
      const bright = sheet.random() ** 3;
      disc(
        sheet,
        sheet.random() * w,
        sheet.random() * h * horizon,
        0.4 + bright * 1.3,
        clear("#ffffff", 0.25 + bright * 0.7),
      );
    }
  }
  // The halo goes first so that the sun or moon lies sharp on top of it.
  glow(sheet, x, y, h * 0.75, light.sun, light.isNight ? 0.25 : 0.75);
  if (light.isNight) crescent(sheet, x, y, size, light.sun);
  else disc(sheet, x, y, size, light.sun);
  return light;
}

function someClouds(sheet: Sheet, light: Light, count: number): void {
  for (let i = 0; i < count; i++) {
    const size = sheet.h * between(sheet, 0.08, 0.2);
    cloud(
      sheet,
      sheet.w * sheet.random(),
      sheet.h * between(sheet, 0.1, 0.4),
      size,
      mix(light.sky.at(-1)!, "#ffffff", 0.6),
      light.isNight ? 0.12 : 0.75,
    );
  }
}

/**
 * "day" stands twice in the list, so it comes up in two cases of five.
 */
const dayHour = (sheet: Sheet): Hour => oneOf(sheet, ["dawn", "day", "day", "golden", "sunset"] as const);

function mountains(sheet: Sheet): void {
  const hour = oneOf(sheet, ["dawn", "day", "golden", "sunset", "dusk", "winter"] as const);
  const light = sky(sheet, hour);
  someClouds(sheet, light, 3);
  // In winter the right side is not evaluated and no number is drawn, so the sequence runs on one
  // draw earlier than at other hours.
  const isSnowy = hour === "winter" || sheet.random() < 0.5;
  for (let i = 0; i < 5; i++) {
    // 0 for the farthest range and 1 for the nearest. Colour, roughness, position and swing all
    // follow from it.
    const depth = i / 4;
    const colour = mix(light.far, light.near, depth);
    const { h, w } = sheet;
    // Roughness falls from 0.72 far away to 0.47 close by, so distant ranges are craggy and near
    // ones rolling.
    const peaks = skyline(sheet, 0.72 - depth * 0.25);
    const at = 0.5 + depth * 0.36;
    const swing = 0.085 - depth * 0.045;
    // The returned function gives the height of this very edge. Snow and pines both use it to sit
    // exactly on the ridge.
    const top = ridge(
      sheet,
      {
        at,
        swing,
        fill: blend(sheet, [0, h * (at - 0.2), 0, h], [colour, mix(colour, light.sky.at(-1)!, 0.35)]),
      },
      peaks,
    );
    if (isSnowy && i < 2) {
      sheet.ctx.save();
      sheet.ctx.globalAlpha = 0.75;
      sheet.ctx.strokeStyle = mix("#ffffff", light.sky.at(-1)!, 0.25);
      // Strokes stand 2 pixels apart and are 2.4 wide, so they overlap into one white surface.
      for (let x = 0; x < w; x += 2) {
        // Snow grows with the height of the peak above a line just over the ridge's middle. With a
        // height of 1000 and `at` 0.5 that line is at 480; a peak at 400 rises 80 above it and
        // gets about 28 pixels of snow. The two sines fray the lower edge, and their factor stays
        // positive, from 0.03 to 0.67.
        const depthOfSnow =
          Math.max(0, h * (at - 0.02) - top(x)) * (0.35 + 0.2 * Math.sin(x * 0.4) + 0.12 * Math.sin(x * 1.7));
        if (depthOfSnow <= 0) continue;
        sheet.ctx.lineWidth = 2.4;
        sheet.ctx.beginPath();
        // Starting one pixel down keeps most of the stroke's end from showing against the sky.
        sheet.ctx.moveTo(x, top(x) + 1);
        sheet.ctx.lineTo(x - depthOfSnow * 0.2, top(x) + depthOfSnow);
        sheet.ctx.stroke();
      }
      sheet.ctx.restore();
    }
    if (i === 4) {
      for (let n = 0; n < 26; n++) {
        // The place is drawn first because the foot of the tree depends on it. Feet go slightly
        // below the edge so that no trunk hangs in the air.
        const x = w * sheet.random();
        pine(sheet, x, top(x) + h * 0.02, h * between(sheet, 0.07, 0.17), mix(light.near, "#000000", 0.25));
      }
    }
  }
}

function sea(sheet: Sheet): void {
  const hour = oneOf(sheet, ["dawn", "day", "golden", "sunset", "sunset", "night"] as const);
  const { ctx, w, h } = sheet;
  const light = sky(sheet, hour, 0.6);
  someClouds(sheet, light, 4);
  // The water begins a little above the 0.6 where the sky reaches its last colour, so no strip of
  // plain sky is left between them.
  const horizon = h * 0.58;
  const deep = hour === "day" ? "#1f6f94" : mix(light.near, light.sky[0]!, 0.6);
  ctx.fillStyle = blend(
    sheet,
    [0, horizon, 0, h],
    [mix(light.sky.at(-1)!, deep, 0.45), deep, mix(deep, "#000000", 0.25)],
  );
  // The rectangle is a full height tall and runs past the bottom; the canvas cuts off the rest.
  ctx.fillRect(0, horizon, w, h);
  const path = w * between(sheet, 0.3, 0.7);
  // Even steps add glitter along one bright path, odd ones faint streaks across the whole water.
  // The two kinds take different numbers of draws, so changing which step is which moves all the
  // later ones.
  for (let i = 0; i < 420; i++) {
    // The power crowds marks near the horizon, where waves look closest together: 0.5 becomes
    // 0.33. The same value then makes near marks longer and thicker.
    const down = sheet.random() ** 1.6;
    const y = horizon + down * (h - horizon);
    const spread = (0.02 + down * 0.16) * w;
    const isGlitter = i % 2 === 0;
    const x = isGlitter ? path + (sheet.random() + sheet.random() - 1) * spread : sheet.random() * w;
    const colour = isGlitter ? light.sun : mix(deep, "#ffffff", 0.35);
    disc(
      sheet,
      x,
      y,
      (2 + down * 22) * between(sheet, 0.5, 1),
      clear(colour, isGlitter ? 0.55 : 0.13),
      0.5 + down * 1.8,
    );
  }
  if (sheet.random() < 0.7) {
    const [x, size] = [w * between(sheet, 0.2, 0.8), h * between(sheet, 0.05, 0.13)];
    // Puts the hull, drawn from 0.06 above this point to 0.13 below it, wholly under the horizon
    // line, so the boat sits in the water and not on its far edge.
    const y = horizon + size * 0.35;
    shape(
      sheet,
      [
        [x, y - size * 1.5],
        [x + size * 0.62, y - size * 0.14],
        [x, y - size * 0.14],
      ],
      mix("#ffffff", light.sky.at(-1)!, 0.2),
    );
    shape(
      sheet,
      [
        [x - size * 0.06, y - size * 1.2],
        [x - size * 0.4, y - size * 0.14],
        [x - size * 0.06, y - size * 0.14],
      ],
      mix("#ffffff", light.far, 0.35),
    );
    shape(
      sheet,
      [
        [x - size * 0.5, y - size * 0.06],
        [x + size * 0.6, y - size * 0.06],
        [x + size * 0.4, y + size * 0.13],
        [x - size * 0.36, y + size * 0.13],
      ],
      mix(deep, "#0b0b12", 0.6),
    );
  } else {
    const sand = mix("#e8cfa4", light.near, hour === "day" ? 0.05 : 0.45);
    // Foam comes first and sand 0.02 of the height lower. Each ridge draws its own line, so the
    // white strip varies in width and vanishes where the sand rises above it.
    ridge(sheet, { at: 0.9, swing: 0.02, rough: 0.2, fill: clear("#ffffff", 0.55) });
    ridge(sheet, { at: 0.92, swing: 0.02, rough: 0.2, fill: sand });
  }
}

/**
 * The water mirrors what is already on the canvas. Hills, shore and trees therefore have to be
 * painted before the copy, and ripples and boat after it.
 */
function lake(sheet: Sheet): void {
  const { ctx, w, h } = sheet;
  const light = sky(sheet, dayHour(sheet), 0.55);
  someClouds(sheet, light, 3);
  ridge(sheet, { at: 0.47, swing: 0.045, rough: 0.55, fill: mix(light.far, light.near, 0.2) });
  const shore = ridge(sheet, { at: 0.545, swing: 0.008, rough: 0.4, fill: mix(light.far, light.near, 0.7) });
  for (let i = 0; i < 60; i++) {
    const x = sheet.random() * w;
    pine(
      sheet,
      x,
      shore(x) + 3,
      h * between(sheet, 0.06, 0.17),
      mix(light.near, "#0c1a16", sheet.random() * 0.6),
    );
  }
  // Rounded to a whole pixel, so that the copied band starts and ends on full rows.
  const water = Math.round(h * 0.56);
  // the upper half, upside down and a little darker
  ctx.save();
  // With the flip on the next line, a point at y lands at twice `water` minus y. The waterline
  // stays in place, and what was 10 pixels above it comes out 10 below.
  ctx.translate(0, water * 2);
  ctx.scale(1, -1);
  ctx.filter = "blur(1.5px)";
  // Copies the band just above the waterline that is as tall as the water. With a height of 1000
  // the line is at 560, so rows 120 to 560 are turned over onto 560 to 1000.
  ctx.drawImage(ctx.canvas, 0, water - (h - water), w, h - water, 0, water - (h - water), w, h - water);
  ctx.restore();
  // The tint gets stronger downwards, so the reflection fades towards the viewer.
  ctx.fillStyle = blend(sheet, [0, water, 0, h], [clear(light.near, 0.12), clear(light.near, 0.5)]);
  ctx.fillRect(0, water, w, h);
  for (let i = 0; i < 50; i++) {
    const down = sheet.random();
    disc(
      sheet,
      sheet.random() * w,
      water + down * (h - water),
      w * between(sheet, 0.02, 0.12),
      clear("#ffffff", 0.1),
      0.7 + down,
    );
  }
  if (sheet.random() < 0.6) {
    const [x, y, size] = [w * between(sheet, 0.3, 0.7), h * 0.78, h * 0.1];
    disc(sheet, x, y + size * 0.22, size * 1.3, clear("#000000", 0.18), size * 0.08);
    shape(
      sheet,
      [
        [x - size * 1.3, y - size * 0.15],
        [x + size * 1.3, y - size * 0.15],
        [x + size, y + size * 0.2],
        [x - size, y + size * 0.2],
      ],
      "#8c4a2f",
      true,
    );
    ctx.strokeStyle = "#e9d2a8";
    ctx.lineWidth = size * 0.07;
    ctx.beginPath();
    ctx.moveTo(x - size * 0.2, y - size * 0.1);
    ctx.lineTo(x + size * 1.5, y + size * 0.25);
    ctx.stroke();
  }
}

function forest(sheet: Sheet): void {
  const { ctx, w, h } = sheet;
  // The three colours of one row belong together. This scene has no sky and mixes all its tones
  // from them, except for a few fixed browns and lights.
  const [air, ground, leaf] = oneOf(sheet, [
    ["#e9f0c9", "#5f7a3a", "#7fa64a"],
    ["#ffe6b8", "#9a5f2c", "#d98a35"],
    ["#e6eef5", "#c9d6e2", "#9fb4c6"],
    ["#d9e9dc", "#33553d", "#4f8157"],
  ] as const);
  fillAll(sheet, blend(sheet, [0, 0, 0, h], [mix(leaf, air, 0.35), air, mix(air, ground, 0.5)]));
  glow(sheet, w * between(sheet, 0.3, 0.7), h * 0.25, h * 0.8, "#fffbe0", 0.8);
  for (let layer = 0; layer < 4; layer++) {
    const near = layer / 3;
    // Far trunks are halfway between leaf and air and so melt into the mist. The nearest are 85
    // percent of the way to dark brown.
    const bark = mix(mix(leaf, air, 0.5), "#2c2620", near * 0.85);
    ridge(sheet, { at: 0.66 + near * 0.2, swing: 0.015, fill: mix(mix(air, ground, 0.4), ground, near) });
    // 11, 9, 7 and then 5 trunks: nearer layers have fewer but thicker ones.
    for (let i = 0; i < 11 - layer * 2; i++) {
      const x = w * sheet.random();
      const width = h * (0.012 + near * 0.045) * between(sheet, 0.7, 1.3);
      // At least 0.04 of the height below the middle of this layer's ground, while seven waves at
      // 0.015 move its edge by about 0.03 at most. The trunks therefore always stand on it.
      const foot = h * (0.7 + near * 0.24);
      const lean = between(sheet, -0.03, 0.03) * h;
      shape(
        sheet,
        [
          [x - width / 2, foot],
          [x + width / 2, foot],
          [x + width * 0.35 + lean, 0],
          [x - width * 0.35 + lean, 0],
        ],
        blend(sheet, [x - width, 0, x + width, 0], [mix(bark, "#ffffff", 0.18), bark]),
      );
    }
    // Leaves follow the trunks of their own layer and hang in front of them. Squaring the draw
    // keeps them high: 0.5 ends at about a tenth of the height, and none is centred below 0.42.
    for (let i = 0; i < 70; i++) {
      disc(
        sheet,
        sheet.random() * w,
        h * sheet.random() ** 2 * 0.42,
        h * between(sheet, 0.02, 0.06),
        clear(mix(leaf, air, 0.6 - near * 0.6), 0.3),
        h * 0.025,
        sheet.random(),
      );
    }
  }
  ctx.save();
  // Soft light brightens the forest under the shafts instead of covering it. The mode has to be
  // undone afterwards, or the darkened edges added later would blend in the same way.
  ctx.globalCompositeOperation = "soft-light";
  for (let i = 0; i < 5; i++) {
    const x = w * between(sheet, 0, 0.9);
    shape(
      sheet,
      [
        [x, 0],
        [x + w * 0.06, 0],
        [x + w * 0.34, h],
        [x + w * 0.18, h],
      ],
      clear("#fff8d0", 0.4),
    );
  }
  ctx.restore();
}

function city(sheet: Sheet): void {
  const hour = oneOf(sheet, ["dusk", "night", "sunset", "golden", "dawn"] as const);
  const { ctx, w, h } = sheet;
  const light = sky(sheet, hour, 0.8);
  const isLit = hour === "night" || hour === "dusk" || hour === "sunset";
  for (let row = 0; row < 3; row++) {
    const near = row / 2;
    const wall = mix(light.far, light.near, 0.25 + near * 0.65);
    // The step is made at the end of the body, by the width of the house and a random gap. The
    // height must be above zero, or x would not move on. Starting at -10 lets the left edge cut
    // the first house.
    for (let x = -10; x < w; ) {
      const width = h * between(sheet, 0.09, 0.2);
      // Roofs of the far row lie between 0.3 and 0.62 of the height, those of the near row between
      // 0.52 and 0.74, so the rows behind stay visible above the ones in front.
      const top = h * between(sheet, 0.3 + near * 0.22, 0.62 + near * 0.12);
      ctx.fillStyle = blend(sheet, [x, top, x + width, h], [wall, mix(wall, light.sky.at(-1)!, 0.15)]);
      ctx.fillRect(x, top, width, h);
      if (sheet.random() < 0.35)
        shape(
          sheet,
          [
            [x, top + 1],
            [x + width / 2, top - width * 0.4],
            [x + width, top + 1],
          ],
          mix(wall, "#000000", 0.15),
        );
      const step = h * (0.026 + near * 0.012);
      for (let wy = top + step; wy < h; wy += step * 1.5) {
        // A window is 0.62 of a step wide and starts more than 0.8 before the wall's end, so it
        // stays inside the wall.
        for (let wx = x + step * 0.6; wx < x + width - step * 0.8; wx += step * 1.2) {
          // Unlit hours make no draw here, and a lit window takes a second one for its colour. The
          // houses that follow therefore depend on the hour too.
          const isOn = isLit && sheet.random() < 0.45;
          ctx.fillStyle = isOn
            ? oneOf(sheet, ["#ffd98a", "#ffe9b8", "#ffc46b"])
            : clear(mix(wall, "#ffffff", 0.4), 0.35);
          ctx.fillRect(wx, wy, step * 0.62, step * 0.85);
        }
      }
      x += width + h * between(sheet, 0, 0.03);
    }
    // A thin veil goes over the picture after each row. The farthest houses get three of them and
    // the nearest one, which makes distance look hazy.
    ctx.fillStyle = clear(light.sky.at(-1)!, 0.12);
    ctx.fillRect(0, 0, w, h);
  }
}

function meadow(sheet: Sheet): void {
  const { ctx, w, h } = sheet;
  const light = sky(sheet, oneOf(sheet, ["day", "golden", "dawn"] as const), 0.5);
  someClouds(sheet, light, 4);
  const green = oneOf(sheet, ["#7aa845", "#8fae4c", "#5f9a5a"]);
  ridge(sheet, { at: 0.46, swing: 0.02, rough: 0.3, fill: mix(green, light.sky.at(-1)!, 0.45) });
  ridge(sheet, {
    at: 0.56,
    swing: 0.02,
    rough: 0.3,
    fill: blend(sheet, [0, h * 0.5, 0, h], [green, mix(green, "#15301a", 0.55)]),
  });
  const petals = oneOf(sheet, [
    ["#e8433f", "#f26b4f"],
    ["#ffffff", "#fdf6e0"],
    ["#8a6fd1", "#b49af0"],
    ["#ffd23f", "#ffb52e"],
    ["#f58ab5", "#fbd0e0"],
  ] as const);
  for (let i = 0; i < 260; i++) {
    // Grows with the index, so flowers are painted from far to near and the close ones cover the
    // rest. Half way through the loop it is only 0.38, which leaves more flowers to the distance.
    const down = (i / 260) ** 1.4;
    const [x, y, size] = [sheet.random() * w, h * (0.56 + down * 0.46), h * (0.006 + down * 0.042)];
    ctx.strokeStyle = mix(green, "#10260f", 0.2 + down * 0.3);
    ctx.lineWidth = size * 0.16;
    ctx.beginPath();
    ctx.moveTo(x, y);
    ctx.quadraticCurveTo(x + size * 0.6, y + size * 2, x + size * 0.2, y + size * 4.5);
    ctx.stroke();
    const turn = sheet.random() * 6;
    // Six petals take the two colours in turn. Their ring is wider than it is high, so the flower
    // seems to be seen from the side.
    for (let petal = 0; petal < 6; petal++) {
      const angle = turn + (petal / 6) * Math.PI * 2;
      disc(
        sheet,
        x + Math.cos(angle) * size * 0.5,
        y + Math.sin(angle) * size * 0.36,
        size * 0.42,
        petals[petal % 2]!,
        size * 0.26,
        angle,
      );
    }
    // Yellow petals get a brown middle, since a yellow one would hardly show.
    disc(sheet, x, y, size * 0.22, petals[0] === "#ffd23f" ? "#7a4a1a" : "#f7c843", size * 0.17);
  }
}

function dacha(sheet: Sheet): void {
  const hour = oneOf(sheet, ["day", "golden", "sunset", "dusk", "winter"] as const);
  const { ctx, w, h } = sheet;
  const light = sky(sheet, hour, 0.65);
  someClouds(sheet, light, 3);
  const isSnow = hour === "winter";
  const grass = isSnow ? "#eef3f8" : mix("#6f9a45", light.near, hour === "dusk" ? 0.6 : 0.2);
  ridge(sheet, { at: 0.6, swing: 0.03, fill: mix(light.far, light.near, 0.5) });
  // Feet at 0.68 of the height are inside the hill behind, whose edge sinks to about 0.66 at the
  // lowest.
  for (let i = 0; i < 18; i++)
    pine(sheet, sheet.random() * w, h * 0.68, h * between(sheet, 0.2, 0.4), mix(light.near, "#1d3a2c", 0.5));
  ridge(sheet, {
    at: 0.7,
    swing: 0.01,
    fill: blend(sheet, [0, h * 0.66, 0, h], [grass, mix(grass, "#1c2c1c", isSnow ? 0.15 : 0.45)]),
  });
  const size = h * 0.34;
  // The middle of the house's bottom edge. Walls, roof, chimney and windows are measured from it
  // in shares of `size`, so the house moves and grows as one.
  const [x, y] = [w * between(sheet, 0.3, 0.62), h * 0.76];
  const wall = oneOf(sheet, ["#e8c88a", "#a9c7d8", "#d99a7a", "#b9cfa4"]);
  ctx.fillStyle = blend(sheet, [x - size / 2, 0, x + size / 2, 0], [wall, mix(wall, light.near, 0.4)]);
  ctx.fillRect(x - size * 0.55, y - size * 0.62, size * 1.1, size * 0.62);
  ctx.fillStyle = clear("#000000", 0.08);
  for (let line = 1; line < 8; line++)
    ctx.fillRect(x - size * 0.55, y - line * size * 0.078, size * 1.1, 1.5);
  const roof = isSnow ? "#f5f9fd" : oneOf(sheet, ["#8f3b2e", "#4b5a66", "#6d4a34"]);
  // The roof starts at 0.58 while the wall reaches 0.62, so they overlap without a gap, and it
  // juts out 0.15 on both sides.
  shape(
    sheet,
    [
      [x - size * 0.7, y - size * 0.58],
      [x, y - size * 1.12],
      [x + size * 0.7, y - size * 0.58],
    ],
    roof,
  );
  ctx.fillStyle = mix(roof, "#3a2a24", 0.5);
  // The chimney ends 0.82 above the ground. The roof's slope is at about 0.92 on its left side and
  // 0.84 on its right, so the foot is sunk into the roof.
  ctx.fillRect(x + size * 0.26, y - size * 1.12, size * 0.11, size * 0.3);
  cloud(sheet, x + size * 0.42, y - size * 1.3, size * 0.14, "#ffffff", 0.4);
  // Only broad day has blue glass. The comparison further down uses this same warm colour to
  // decide whether a window glows, so both places must change together.
  const glass = hour === "day" ? "#8fb7cc" : "#ffd27a";
  for (const wx of [-0.36, 0.14]) {
    ctx.fillStyle = "#fbf7ee";
    ctx.fillRect(x + size * (wx - 0.02), y - size * 0.47, size * 0.26, size * 0.27);
    ctx.fillStyle = glass;
    // Panes are 0.1 wide and 0.12 apart, which leaves bars of 0.02 of the pale frame between them.
    for (const [dx, dy] of [
      [0, 0],
      [0.12, 0],
      [0, 0.125],
      [0.12, 0.125],
    ] as const) {
      ctx.fillRect(x + size * (wx + dx), y - size * (0.45 - dy), size * 0.1, size * 0.105);
    }
    if (glass === "#ffd27a") glow(sheet, x + size * (wx + 0.1), y - size * 0.34, size * 0.5, "#ffcf70", 0.3);
  }
  // Set once for the whole fence. The pointed tops hand the same colour back to `shape`, which
  // sets the fill again, so the rails below still find it in place.
  ctx.fillStyle = isSnow ? "#ffffff" : "#f3ead8";
  for (let post = 0; post < w; post += h * 0.045) {
    ctx.fillRect(post, h * 0.82, h * 0.022, h * 0.13);
    shape(
      sheet,
      [
        [post, h * 0.822],
        [post + h * 0.011, h * 0.8],
        [post + h * 0.022, h * 0.822],
      ],
      ctx.fillStyle as string,
    );
  }
  ctx.fillRect(0, h * 0.845, w, h * 0.014);
  ctx.fillRect(0, h * 0.905, w, h * 0.014);
}

function table(sheet: Sheet): void {
  const { ctx, w, h } = sheet;
  const cloth = oneOf(sheet, [
    ["#f7efe0", "#d9694f"],
    ["#eef3f0", "#5d9a8b"],
    ["#f4f0f7", "#8a7cc0"],
    ["#fdf6e3", "#e0a93e"],
  ] as const);
  fillAll(sheet, cloth[0]);
  // Taking the smaller of the height and two thirds of the width keeps stripes and dishes in
  // proportion in tall pictures. For 1000 by 800 it is 660 * 0.14, about 92 pixels.
  const step = Math.min(h, w * 0.66) * 0.14;
  ctx.fillStyle = clear(cloth[1], 0.28);
  for (let x = 0; x < w; x += step * 2) ctx.fillRect(x, 0, step, h);
  // The stripes are see-through, so crossings come out darker, as in a checked cloth.
  for (let y = 0; y < h; y += step * 2) ctx.fillRect(0, y, w, step);
  const plate = (x: number, y: number, size: number, colour: string) => {
    ctx.save();
    ctx.shadowColor = "rgba(60,40,20,0.35)";
    ctx.shadowBlur = size * 0.2;
    ctx.shadowOffsetY = size * 0.08;
    disc(sheet, x, y, size, colour);
    // Only the outer disc casts a shadow. Without this restore the inner rings would cast one too.
    ctx.restore();
    disc(sheet, x, y, size * 0.78, mix(colour, "#8a7a6a", 0.1));
    disc(sheet, x, y, size * 0.75, mix(colour, "#ffffff", 0.3));
  };
  const [cx, cy, size] = [
    w * between(sheet, 0.3, 0.42),
    h * between(sheet, 0.42, 0.58),
    Math.min(h, w * 0.66) * 0.27,
  ];
  const china = oneOf(sheet, ["#ffffff", "#dfe9ee", "#f6d9cc", "#cfe0cf"]);
  plate(cx, cy, size, china);
  ctx.strokeStyle = china;
  ctx.lineWidth = size * 0.11;
  ctx.beginPath();
  // An end angle of 7 is more than a full turn of about 6.28, so the ring closes. The cup painted
  // next covers its inner part and leaves a handle.
  ctx.arc(cx + size * 0.62, cy - size * 0.2, size * 0.17, 0, 7);
  ctx.stroke();
  disc(sheet, cx, cy, size * 0.56, mix(china, "#8a7a6a", 0.15));
  disc(sheet, cx, cy, size * 0.52, oneOf(sheet, ["#a5541d", "#6b3d22", "#c07b2a", "#8a9a4a"]));
  disc(sheet, cx - size * 0.12, cy - size * 0.16, size * 0.24, clear("#ffffff", 0.16), size * 0.12, -0.6);
  const [px, py] = [w * between(sheet, 0.68, 0.78), h * between(sheet, 0.4, 0.62)];
  plate(px, py, size * 1.1, "#fbf8f2");
  if (sheet.random() < 0.5) {
    // a pie with its lattice
    disc(sheet, px, py, size * 0.76, "#b8702e");
    disc(sheet, px, py, size * 0.66, oneOf(sheet, ["#8f2438", "#d99a2e", "#5a2a58"]));
    ctx.save();
    ctx.beginPath();
    ctx.arc(px, py, size * 0.7, 0, 7);
    // Lattice lines run past the pie and are cut to its round. A clip can only be narrowed, so the
    // restore below is what lets the rest of the table be painted.
    ctx.clip();
    ctx.strokeStyle = "#dba257";
    ctx.lineWidth = size * 0.085;
    // Seven lines in each direction, 0.24 of the size apart, crossing at right angles.
    for (let line = -3; line <= 3; line++) {
      for (const side of [1, -1]) {
        ctx.beginPath();
        ctx.moveTo(px + line * size * 0.24 - size, py - side * size);
        ctx.lineTo(px + line * size * 0.24 + size, py + side * size);
        ctx.stroke();
      }
    }
    ctx.restore();
  } else {
    const fruit = oneOf(sheet, [
      ["#d8323c", "#f0686a"],
      ["#34407c", "#6c7ac0"],
      ["#e88a2c", "#f8b860"],
    ] as const);
    for (let i = 0; i < 34; i++) {
      // The square root spreads berries evenly over the plate; a plain draw would heap them in the
      // middle. A draw of 0.25 gives half of the greatest distance.
      const [angle, away] = [sheet.random() * 7, Math.sqrt(sheet.random()) * size * 0.6];
      const [x, y, r] = [
        px + Math.cos(angle) * away,
        py + Math.sin(angle) * away,
        size * between(sheet, 0.12, 0.17),
      ];
      disc(sheet, x + r * 0.1, y + r * 0.15, r, clear("#3a1420", 0.35));
      disc(sheet, x, y, r, fruit[0]);
      disc(sheet, x - r * 0.3, y - r * 0.35, r * 0.35, clear(fruit[1], 0.9));
    }
  }
  ctx.save();
  // Moving the origin first makes the cutlery turn about its own place and not about the corner of
  // the picture.
  ctx.translate(w * 0.54, h * between(sheet, 0.7, 0.86));
  ctx.rotate(between(sheet, -0.5, 0.5));
  disc(sheet, -size * 0.5, 0, size * 0.17, "#c9ced2", size * 0.1);
  // No colour is set here: the handle takes the one that `disc` has just left in the fill.
  ctx.fillRect(-size * 0.36, -size * 0.025, size, size * 0.05);
  ctx.restore();
  glow(sheet, w * 0.1, 0, h * 1.2, "#fff6dc", 0.3);
}

/** A cat that sits; `sway` moves its tail. */
export function cat(sheet: Sheet, x: number, y: number, size: number, coat: string, sway = 0): void {
  const { ctx } = sheet;
  // The tail is stroked first so that the body hides its root. Colour, width and round ends stay
  // set on the sheet after the call, so later strokes have to choose their own.
  ctx.strokeStyle = coat;
  ctx.lineCap = "round";
  ctx.lineWidth = size * 0.11;
  ctx.beginPath();
  ctx.moveTo(x + size * 0.24, y - size * 0.06);
  // `sway` moves the tip most: at -1 it is 0.2 of the size right of the middle, at 0 it is 0.5 and
  // at 1 it is 0.8. The root stays still.
  ctx.bezierCurveTo(
    x + size * 0.7,
    y,
    x + size * (0.62 + sway * 0.12),
    y - size * 0.34,
    x + size * (0.5 + sway * 0.3),
    y - size * 0.5,
  );
  ctx.stroke();
  // With soft corners the body passes through the middles of its sides, so it is slimmer than
  // these points and touches the ground at exactly y.
  shape(
    sheet,
    [
      [x - size * 0.3, y],
      [x - size * 0.34, y - size * 0.4],
      [x - size * 0.12, y - size * 0.8],
      [x + size * 0.12, y - size * 0.8],
      [x + size * 0.34, y - size * 0.4],
      [x + size * 0.3, y],
    ],
    coat,
    true,
  );
  disc(sheet, x, y - size * 0.12, size * 0.31, coat, size * 0.13);
  // The head has no face. Callers who want eyes and a nose paint them on top and have to follow
  // the same place and size.
  disc(sheet, x, y - size * 0.84, size * 0.22, coat, size * 0.19);
  for (const side of [-1, 1]) {
    shape(
      sheet,
      [
        [x + side * size * 0.205, y - size * 0.88],
        [x + side * size * 0.17, y - size * 1.13],
        [x + side * size * 0.03, y - size * 0.99],
      ],
      coat,
    );
  }
}

function window_(sheet: Sheet): void {
  const { ctx, w, h } = sheet;
  const hour = oneOf(sheet, ["day", "golden", "dusk", "winter", "sunset"] as const);
  const light = sky(sheet, hour, 0.8);
  ridge(sheet, { at: 0.66, swing: 0.04, fill: mix(light.far, light.near, 0.3) });
  for (let i = 0; i < 12; i++)
    disc(
      sheet,
      sheet.random() * w,
      h * between(sheet, 0.62, 0.8),
      h * between(sheet, 0.05, 0.12),
      clear(mix(light.near, "#4a7a4a", 0.4), 0.7),
    );
  // Snow falls before the frame is painted, so it stays outside the glass. Only winter takes these
  // draws.
  if (hour === "winter")
    for (let i = 0; i < 120; i++)
      disc(sheet, sheet.random() * w, sheet.random() * h, between(sheet, 0.8, 2.6), clear("#ffffff", 0.85));
  const frame = oneOf(sheet, ["#f4efe6", "#b98a5a", "#dfe6e8"]);
  ctx.fillStyle = frame;
  // The last post starts at 0.955 and is 0.045 wide, so it ends exactly at the right edge.
  for (const x of [0, w * 0.48, w * 0.955]) ctx.fillRect(x, 0, w * 0.045, h);
  ctx.fillRect(0, 0, w, h * 0.05);
  ctx.fillRect(0, h * 0.3, w, h * 0.03);
  ctx.fillStyle = blend(sheet, [0, h * 0.84, 0, h], [mix(frame, "#ffffff", 0.3), mix(frame, "#6a5a4a", 0.3)]);
  ctx.fillRect(0, h * 0.84, w, h);
  const coat = oneOf(sheet, ["#2b2730", "#d98a45", "#8a8f98", "#f1ebe2"]);
  const x = w * between(sheet, 0.28, 0.7);
  disc(sheet, x, h * 0.87, h * 0.16, clear("#2a1a10", 0.25), h * 0.02);
  // Taking the lesser of the height and 0.8 of the width keeps the cat from filling a narrow
  // window. A plain draw as sway turns the tail outwards by chance.
  cat(sheet, x, h * 0.87, Math.min(h, w * 0.8) * 0.36, coat, sheet.random());
  // The pot goes to the other side of the window: a cat at 0.4 of the width puts it at 0.84.
  const pot = w * (x < w / 2 ? 0.84 : 0.14);
  for (let i = 0; i < 16; i++) {
    // Minus a quarter turn points straight up, and leaves fan out by up to 1.2 radians to both
    // sides.
    const angle = -Math.PI / 2 + between(sheet, -1.2, 1.2);
    const long = h * between(sheet, 0.1, 0.24);
    // The centre lies half a leaf's length along its angle, so one end of each leaf is at the
    // mouth of the pot. The pot is painted afterwards and covers the ends.
    disc(
      sheet,
      pot + (Math.cos(angle) * long) / 2,
      h * 0.72 + (Math.sin(angle) * long) / 2,
      long / 2,
      mix("#3f7a48", "#8fbf6a", sheet.random()),
      h * 0.014,
      angle,
    );
  }
  shape(
    sheet,
    [
      [pot - h * 0.07, h * 0.71],
      [pot + h * 0.07, h * 0.71],
      [pot + h * 0.05, h * 0.87],
      [pot - h * 0.05, h * 0.87],
    ],
    "#c9673f",
  );
}

function camp(sheet: Sheet): void {
  const { ctx, w, h } = sheet;
  const light = sky(sheet, "night", 0.85);
  ctx.save();
  // The screen mode can only brighten, so the coloured band glows over the stars without hiding
  // them in a darker tone.
  ctx.globalCompositeOperation = "screen";
  ctx.filter = `blur(${h * 0.035}px)`;
  const tone = oneOf(sheet, ["#3fe0a0", "#58c8f0", "#a878f0"]);
  if (sheet.random() < 0.7) {
    const band = skyline(sheet, 0.5);
    // Columns are 7 wide at steps of 6, so they overlap by a pixel, and the blur melts them into
    // one curtain.
    for (let x = 0; x < w; x += 6) {
      const top = h * (0.24 + 0.06 * band(x / h));
      ctx.fillStyle = blend(
        sheet,
        [0, top - h * 0.2, 0, top + h * 0.1],
        [clear(tone, 0), clear(tone, 0.55), clear(tone, 0)],
      );
      ctx.fillRect(x, top - h * 0.2, 7, h * 0.3);
    }
  }
  // Ends both the blur and the brightening, which would otherwise also change the hills, trees and
  // tent.
  ctx.restore();
  ridge(sheet, { at: 0.62, swing: 0.07, rough: 0.65, fill: light.far });
  const ground = ridge(sheet, { at: 0.8, swing: 0.012, fill: light.near });
  for (let i = 0; i < 16; i++) {
    const x = sheet.random() * w;
    pine(sheet, x, ground(x) + 4, h * between(sheet, 0.16, 0.34), "#050914");
  }
  const [x, size] = [w * between(sheet, 0.35, 0.65), h * 0.2];
  const y = h * 0.87;
  // The firelight comes before the tent, so it spreads over the ground and trees behind while the
  // cloth stays crisp.
  glow(sheet, x, y - size * 0.4, h * 0.4, "#ffb45a", 0.6);
  shape(
    sheet,
    [
      [x - size, y],
      [x - size * 0.1, y - size * 0.9],
      [x + size, y],
    ],
    blend(sheet, [x, y - size, x, y], ["#e8843a", "#ffd27a"]),
  );
  // The entrance shares its top point with the tent, so the two look like one folded cloth.
  shape(
    sheet,
    [
      [x - size * 0.34, y],
      [x - size * 0.1, y - size * 0.9],
      [x + size * 0.16, y],
    ],
    "#8a3f1c",
  );
}

function balloons(sheet: Sheet): void {
  const { ctx, w, h } = sheet;
  const light = sky(sheet, oneOf(sheet, ["dawn", "golden", "day"] as const), 0.9);
  someClouds(sheet, light, 5);
  // Sorted from small to large, so near balloons cover far ones. Without a comparer the numbers
  // are compared as text, which works because they all lie between 0.05 and 0.19 and begin with
  // "0."; a range reaching 10 would need a numeric comparer.
  const flown = Array.from({ length: 6 }, () => between(sheet, 0.05, 0.19)).sort();
  for (const size of flown) {
    const [x, y, r] = [w * between(sheet, 0.08, 0.92), h * between(sheet, 0.18, 0.62), h * size];
    const [one, two] = oneOf(sheet, [
      ["#e5533d", "#ffd166"],
      ["#2f7f8f", "#f4f1de"],
      ["#8a5fbf", "#ffb3c6"],
      ["#f2a541", "#ffffff"],
      ["#3d5a98", "#9fd3e8"],
    ] as const);
    ctx.save();
    ctx.beginPath();
    // Runs from the lower left over the top to the lower right, and the curves after it narrow
    // towards the mouth. The clip closes the outline by itself.
    ctx.ellipse(x, y, r, r * 1.06, 0, Math.PI * 0.85, Math.PI * 2.15);
    ctx.quadraticCurveTo(x + r * 0.6, y + r * 0.95, x + r * 0.18, y + r * 1.35);
    ctx.lineTo(x - r * 0.18, y + r * 1.35);
    ctx.quadraticCurveTo(x - r * 0.6, y + r * 0.95, x - r * 0.9, y + r * 0.46);
    ctx.clip();
    ctx.fillStyle = one;
    ctx.fillRect(x - r, y - r * 1.1, r * 2, r * 3);
    // The wide band in the second colour comes first and the narrow one in the first colour on
    // top, which gives five stripes. Both are taller than the balloon and are cut by the clip.
    for (const width of [0.72, 0.26]) {
      disc(sheet, x, y, r * width, width === 0.72 ? two : one, r * 1.5);
    }
    ctx.fillStyle = blend(
      sheet,
      [x - r, 0, x + r, 0],
      [clear("#ffffff", 0.25), clear("#ffffff", 0), clear("#20203a", 0.3)],
    );
    ctx.fillRect(x - r, y - r * 1.1, r * 2, r * 3);
    // The basket hangs below the outline, so it would be cut away if the clip were still in force.
    ctx.restore();
    ctx.fillStyle = "#7a4f2c";
    ctx.fillRect(x - r * 0.15, y + r * 1.5, r * 0.3, r * 0.22);
  }
  // The hills come last and can hide the lowest baskets, which reach about 0.95 of the height.
  ridge(sheet, { at: 0.9, swing: 0.03, fill: mix(light.far, light.near, 0.55) });
}

function bicycle(sheet: Sheet): void {
  const { ctx, w, h } = sheet;
  const wall = oneOf(sheet, ["#e9b872", "#b8d0c4", "#d98f7a", "#c8cfdd"]);
  fillAll(sheet, blend(sheet, [0, 0, w, h], [mix(wall, "#ffffff", 0.25), wall, mix(wall, "#5a4a4a", 0.25)]));
  for (let y = 0; y < h * 0.8; y += h * 0.055) {
    for (let x = (y / (h * 0.055)) % 2 ? -h * 0.06 : 0; x < w; x += h * 0.12) {
      ctx.fillStyle = clear(sheet.random() < 0.5 ? "#ffffff" : "#5a3a30", sheet.random() * 0.1);
      // Each brick is one pixel smaller on all sides, so the wall shows through as joints two
      // pixels wide.
      ctx.fillRect(x + 1, y + 1, h * 0.12 - 2, h * 0.055 - 2);
    }
  }
  ctx.fillStyle = mix(wall, "#4a4048", 0.55);
  ctx.fillRect(0, h * 0.8, w, h);
  const colour = oneOf(sheet, ["#c8402f", "#2f6f7f", "#f4f1e6", "#2f3a58"]);
  // The bicycle reaches 2.5 radii to both sides of the middle. At 0.14 of the width that is 0.35,
  // so it fits in narrow pictures too.
  const r = Math.min(h * 0.19, w * 0.14);
  const [left, right, y] = [w / 2 - r * 1.5, w / 2 + r * 1.5, h * 0.7];
  const line = (points: ReadonlyArray<readonly [number, number]>, width: number, ink: string) => {
    ctx.strokeStyle = ink;
    ctx.lineWidth = width;
    ctx.lineCap = "round";
    ctx.lineJoin = "round";
    ctx.beginPath();
    // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is needed.
    for (const point of points) ctx.lineTo(...point);
    ctx.stroke();
  };
  disc(sheet, w / 2, y + r, r * 2.5, clear("#1a1014", 0.3), r * 0.09);
  for (const x of [left, right]) {
    // Spokes end on the wheel's radius, and the tyre stroked after them covers their tips.
    for (let spoke = 0; spoke < 14; spoke++) {
      const angle = (spoke / 14) * Math.PI * 2;
      line(
        [
          [x, y],
          [x + Math.cos(angle) * r, y + Math.sin(angle) * r],
        ],
        1,
        clear("#f0f0f0", 0.6),
      );
    }
    ctx.strokeStyle = "#2a2428";
    ctx.lineWidth = r * 0.085;
    ctx.beginPath();
    ctx.arc(x, y, r, 0, 7);
    ctx.stroke();
  }
  // The frame's joints are named once, so the tubes that meet there stay connected when one is
  // moved.
  const [seat, crank, head] = [
    [w / 2 - r * 0.75, y - r * 1.15],
    [w / 2 - r * 0.25, y + r * 0.05],
    [w / 2 + r * 1.05, y - r * 1.15],
  ] as const;
  // Goes from the rear hub through seat and crank and back, which closes the rear triangle. The
  // next call adds the two tubes to the front.
  line([[left, y], seat, crank, [left, y]], r * 0.09, colour);
  line([seat, head, crank], r * 0.09, colour);
  line(
    [
      [w / 2 + r * 0.98, y - r * 1.45],
      [right, y],
    ],
    r * 0.09,
    colour,
  );
  line(
    [
      [w / 2 + r * 0.7, y - r * 1.5],
      [w / 2 + r * 1.2, y - r * 1.5],
    ],
    r * 0.1,
    "#3a2a24",
  );
  line(
    [
      [seat[0] - r * 0.04, seat[1]],
      [seat[0] - r * 0.1, seat[1] - r * 0.22],
    ],
    r * 0.07,
    "#d0d0d0",
  );
  line(
    [
      [seat[0] - r * 0.36, seat[1] - r * 0.26],
      [seat[0] + r * 0.16, seat[1] - r * 0.26],
    ],
    r * 0.14,
    "#5a3424",
  );
  disc(sheet, ...crank, r * 0.15, "#d8d8d8");
  // Small blossoms are strewn around a point above the front wheel, near the handlebar, and hide
  // what lies behind them.
  for (let i = 0; i < 26; i++) {
    disc(
      sheet,
      right + r * 0.3 + between(sheet, -0.35, 0.35) * r,
      y - r * 1.35 + between(sheet, -0.3, 0.1) * r,
      r * 0.09,
      oneOf(sheet, ["#f5a8c0", "#fff2f0", "#ffd166", "#7fae6a"]),
    );
  }
}

/**
 * The order decides which number shows which scene. Inserting or appending one changes the length
 * and so gives many numbers another picture.
 */
const SCENES = [mountains, sea, meadow, city, table, lake, dacha, window_, forest, camp, balloons, bicycle];

/** A photo of its own for every number; neighbours show different things. */
export function paintPhoto(sheet: Sheet, number: number): void {
  // Number 14 leaves 2 and shows the meadow. The number has to be whole and not negative, or there
  // is no scene at that place.
  SCENES[number % SCENES.length]!(sheet);
  // lenses let less light through at the edges
  const { ctx, w, h } = sheet;
  // The middle stays clear up to 0.45 of the height. In a picture of 1500 by 1000 a corner is 901
  // pixels from the centre, two thirds of the way from 450 to 1125, and gets an opacity of about
  // 0.15.
  const edge = ctx.createRadialGradient(w / 2, h / 2, h * 0.45, w / 2, h / 2, w * 0.75);
  edge.addColorStop(0, "rgba(10,8,20,0)");
  edge.addColorStop(1, "rgba(10,8,20,0.22)");
  fillAll(sheet, edge);
}
