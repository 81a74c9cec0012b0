/** Eyes without much white in them, and what they say. */
import { fill, line, solid } from "./figure.mjs";
import { blob, curve, oval, pair } from "./paths.mjs";

/**
 * @typedef {"open" | "happy" | "shut" | "sore" | "cross" | "sad"} Look
 * @typedef {{ x: number, y: number, width: number, height: number, hasIris?: boolean, shine: string }} Eyes
 * `x` is half their distance; `hasIris` puts a ring of colour around the pupil
 */

/** @param {Eyes} eyes @param {Look} look @returns {import("./figure.mjs").Mark[]} */
export function drawEyes({ x, width, height, hasIris, shine }, look) {
  const [w, h] = [width / 2, height / 2];
  const [left, right] = [x - w, x + w];
  if (look === "happy")
    return [line(pair(curve([left - 1, h * 0.4], [x, -h * 0.55], [right + 1, h * 0.4])), 5.5)];
  if (look === "shut") return [line(pair(curve([left - 1, 0], [x, h * 0.7], [right + 1, 0])), 5.5)];
  if (look === "sore")
    return [line(pair(curve([left, -h * 0.6, 0], [x + w * 0.8, 0, 0], [left, h * 0.6, 0])), 5)];
  const lid = [
    [left, -h * 0.1],
    [x, -h * 0.45],
    [right, -h * 0.8],
  ];
  const isCross = look === "cross";
  const ball = isCross
    ? blob(
        [...lid[0], 0.3],
        lid[1],
        [...lid[2], 0.3],
        [x + w * 0.85, h * 0.55],
        [x, h],
        [x - w * 0.85, h * 0.55],
      )
    : oval(x, 0, width, height);
  // light falls from the left on both, so it has no mirror image
  const lights = [x, -x].map((at) =>
    oval(at - w * 0.3, isCross ? 0 : -h * 0.38, w * 0.8, h * (isCross ? 0.5 : 0.72)),
  );
  // a second, small light below makes them wet and awake
  if (look === "open") lights.push(...[x, -x].map((at) => oval(at + w * 0.38, h * 0.42, w * 0.42)));
  const marks = [
    ...(hasIris
      ? [solid(pair(ball), "eye", 4), fill(pair(oval(x, 0.5, w * 0.95, h * 1.35)), "ink")]
      : [fill(pair(ball), "eye"), fill(pair(oval(x, h * 0.15, w * 1.2, h * 1.3)), "ink")]),
    fill(lights, shine),
  ];
  if (isCross) marks.push(line(pair(curve(...lid)), 5.5));
  if (look === "sad") {
    marks.push(
      fill(
        [x, -x].map((at) => oval(at + w * 0.3, h * 0.4, w * 0.6)),
        shine,
      ),
    );
    marks.push(line(pair(curve([left, -h - 9], [x + w * 0.9, -h - 3])), 4));
  }
  return marks;
}

/** @param {Eyes} eyes */
export function drawLashes({ x, width, height }) {
  const [edge, h] = [x + width / 2, height / 2];
  return [
    line(
      pair(
        curve([edge - 1, -h * 0.55], [edge + 6, -h * 0.95]),
        curve([edge, -h * 0.1], [edge + 8, -h * 0.3]),
      ),
      3.5,
    ),
  ];
}
