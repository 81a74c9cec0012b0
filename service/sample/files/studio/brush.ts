/** What every picture is painted with. */

export interface Sheet {
  ctx: CanvasRenderingContext2D;
  w: number;
  h: number;
  /** 0 to 1; the same numbers for the same picture. */
  random: () => number;
}

/**
 * The generator is a closure over one number, so equal seeds give equal sequences. An added or
 * dropped draw shifts all the later ones and changes the rest of the picture.
 */
export function startSheet(w: number, h: number, seed: number): Sheet & { canvas: HTMLCanvasElement } {
  const canvas = Object.assign(document.createElement("canvas"), { width: w, height: h });
  let state = seed * 2_654_435_761;
  const random = () => {
    // The bitwise or wraps the sum to 32 signed bits; without it the state would grow until
    // additions lost precision.
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // The unsigned shift removes the sign, and dividing by two to the 32nd keeps the result below
    // 1, so the index in oneOf stays inside its list.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
  return { canvas, ctx: canvas.getContext("2d")!, w, h, random };
}

export const between = ({ random }: Sheet, from: number, to: number): number => from + random() * (to - from);
export const oneOf = <T>({ random }: Sheet, list: readonly T[]): T =>
  list[Math.floor(random() * list.length)]!;

/**
 * Only the form #rrggbb can be read: "#fff" would give 255, 15 and NaN.
 */
const channels = (colour: string) => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));
/**
 * A share of 0 gives the first colour and 1 the second. From #000000 to #ffffff at 0.25, each
 * channel is 63.75, rounded to 64, hence #404040.
 */
export function mix(from: string, to: string, share: number): string {
  const target = channels(to);
  const mixed = channels(from).map((value, i) => Math.round(value + (target[i]! - value) * share));
  return `#${mixed.map((value) => value.toString(16).padStart(2, "0")).join("")}`;
}
/**
 * The result is rgba text, which channels cannot read, so mix first and make see-through last.
 */
export const clear = (colour: string, alpha: number): string => `rgba(${channels(colour).join()},${alpha})`;

export function blend(
  { ctx }: Sheet,
  [x0, y0, x1, y1]: readonly [number, number, number, number],
  colours: readonly string[],
): CanvasGradient {
  const gradient = ctx.createLinearGradient(x0, y0, x1, y1);
  // Three colours land at 0, 0.5 and 1. At least two are needed, since one alone divides zero by
  // zero and addColorStop rejects NaN.
  for (const [i, colour] of colours.entries()) gradient.addColorStop(i / (colours.length - 1), colour);
  return gradient;
}

export function fillAll(sheet: Sheet, fill: string | CanvasGradient): void {
  sheet.ctx.fillStyle = fill;
  sheet.ctx.fillRect(0, 0, sheet.w, sheet.h);
}

export function disc(
  { ctx }: Sheet,
  x: number,
  y: number,
  rx: number,
  fill: string,
  ry = rx,
  turn = 0,
): void {
  ctx.fillStyle = fill;
  ctx.beginPath();
  // A negative radius would make ellipse throw.
  ctx.ellipse(x, y, Math.abs(rx), Math.abs(ry), turn, 0, Math.PI * 2);
  ctx.fill();
}

export function glow(
  { ctx, w, h }: Sheet,
  x: number,
  y: number,
  size: number,
  colour: string,
  alpha: number,
): void {
  const light = ctx.createRadialGradient(x, y, 0, x, y, size);
  light.addColorStop(0, clear(colour, alpha));
  light.addColorStop(0.4, clear(colour, alpha * 0.35));
  light.addColorStop(1, clear(colour, 0));
  ctx.fillStyle = light;
  ctx.fillRect(0, 0, w, h);
}

/** A closed shape through points, with soft or sharp corners. */
export function shape(
  { ctx }: Sheet,
  points: ReadonlyArray<readonly [number, number]>,
  fill: string | CanvasGradient,
  isSoft = false,
): void {
  ctx.fillStyle = fill;
  ctx.beginPath();
  const middle = (at: number) => {
    const [from, to] = [points[at % points.length]!, points[(at + 1) % points.length]!];
    return [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2] as const;
  };
  if (isSoft) {
    // The soft outline starts in the middle of the first side and uses the corners as control
    // points, so it passes through the middles of the sides and stays inside the corners. The last
    // step wraps round to the start.
    ctx.moveTo(...middle(0));
    for (let i = 1; i <= points.length; i++)
      ctx.quadraticCurveTo(...points[i % points.length]!, ...middle(i));
  } else for (const [x, y] of points) ctx.lineTo(x, y);
  ctx.closePath();
  ctx.fill();
}

/** A line of hills as heights, from rolling to craggy; `shift` moves along it. */
export function skyline(sheet: Sheet, roughness: number): (x: number) => number {
  // Each wave is about 1.7 times quicker and `roughness` times as high as the one before. The
  // draws happen here, so the returned function gives the same height for the same x.
  const waves = Array.from({ length: 7 }, (_, i) => ({
    pace: 1.7 ** i * between(sheet, 0.7, 1.3) * 2,
    size: roughness ** i,
    start: between(sheet, 0, 9),
  }));
  return (x) => waves.reduce((sum, { pace, size, start }) => sum + size * Math.sin(x * pace + start), 0);
}

export function ridge(
  sheet: Sheet,
  {
    at,
    swing,
    rough = 0.5,
    fill,
  }: { at: number; swing: number; rough?: number; fill: string | CanvasGradient },
  line = skyline(sheet, rough),
  shift = 0,
): (x: number) => number {
  const { ctx, w, h } = sheet;
  // Dividing by the height, not the width, keeps hills equally steep in wide and narrow pictures.
  // Positive heights go up because y grows downwards.
  const top = (x: number) => h * (at - swing * line(x / h + shift));
  ctx.fillStyle = fill;
  ctx.beginPath();
  ctx.moveTo(0, h);
  for (let x = 0; x <= w + 3; x += 3) ctx.lineTo(x, top(x));
  ctx.lineTo(w, h);
  ctx.fill();
  return top;
}

export function cloud(sheet: Sheet, x: number, y: number, size: number, colour: string, alpha = 0.8): void {
  const { ctx } = sheet;
  ctx.save();
  ctx.filter = `blur(${size * 0.07}px)`;
  for (let i = 0; i < 9; i++) {
    // This runs from -1 to 1, and puffs shrink from 0.34 of the size in the middle to 0.12 at the
    // ends.
    const along = (i / 8 - 0.5) * 2;
    const puff = size * (0.34 - 0.22 * along * along) * between(sheet, 0.7, 1.1);
    disc(sheet, x + along * size, y - puff * 0.4, puff * 1.3, clear(colour, alpha * 0.6), puff * 0.75);
  }
  ctx.restore();
}

export function pine(sheet: Sheet, x: number, y: number, size: number, colour: string): void {
  const { ctx } = sheet;
  ctx.fillStyle = colour;
  ctx.fillRect(x - size * 0.02, y - size * 0.1, size * 0.04, size * 0.12);
  // Tiers are 0.17 apart but 0.27 tall, so each overlaps the next, and the lowest hides the top of
  // the trunk.
  for (let tier = 0; tier < 5; tier++) {
    const top = y - size + tier * size * 0.17;
    const half = size * (0.07 + tier * 0.045);
    const lean = between(sheet, -0.02, 0.02) * size;
    shape(
      sheet,
      [
        [x, top],
        [x + half, top + size * 0.27],
        [x + lean, top + size * 0.23],
        [x - half, top + size * 0.27],
      ],
      colour,
    );
  }
}
