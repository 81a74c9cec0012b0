/** Of the smaller side. */
const RADIUS_SHARE = 0.09;
/** How many rim widths lower the inner apex lies: only so the rim is as wide at the slanted edges as at the base. */
const APEX_SHARE = Math.sqrt(5);

type Vertex = readonly [x: number, y: number];

const towards = (from: Vertex, to: Vertex, distance: number): Vertex => {
  const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
  const share = length > 0 ? distance / length : 0;
  return [from[0] + (to[0] - from[0]) * share, from[1] + (to[1] - from[1]) * share];
};

const write = (...points: Vertex[]) => points.map(([x, y]) => `${x.toFixed(2)} ${y.toFixed(2)}`).join(" ");

/**
 * A rounded triangle that fills the box, as path text. It runs from beside the apex down the right side, along the base
 * and back up: progress along the rim is drawn in this direction. All sizes have the same commands, so that they can
 * blend into each other.
 */
export function roundedTrianglePath(
  width: number,
  height: number,
  down: boolean,
  radius = RADIUS_SHARE * Math.min(width, height),
): string {
  const [top, base] = down ? [height, 0] : [0, height];
  const apex: Vertex = [width / 2, top];
  const right: Vertex = [width, base];
  const left: Vertex = [0, base];
  const corner = (at: Vertex, to: Vertex) => `Q ${write(at, towards(at, to, radius))}`;
  return [
    `M ${write(towards(apex, right, radius))}`,
    `L ${write(towards(right, apex, radius))}`,
    corner(right, left),
    `L ${write(towards(left, right, radius))}`,
    corner(left, apex),
    `L ${write(towards(apex, left, radius))}`,
    corner(apex, right),
    "Z",
  ].join(" ");
}

/** For `clip-path`. */
export const triangleClip = (size: number, down: boolean): string =>
  `path("${roundedTrianglePath(size, size, down)}")`;

/** The same outline filled, as the address of a picture. */
export function triangleMaskImage(width: number, height: number, down: boolean): string {
  const picture = `<svg xmlns='http://www.w3.org/2000/svg' width='${width}' height='${height}' viewBox='0 0 ${width} ${height}'><path d='${roundedTrianglePath(width, height, down)}'/></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(picture)}`;
}

/** The square inside a frame's rim. Fractions on purpose: rounded, the rim is uneven. */
export function innerTriangle(size: number, rim: number, down: boolean) {
  const inner = size - rim - rim * APEX_SHARE;
  return { size: inner, left: (size - inner) / 2, top: down ? rim : rim * APEX_SHARE };
}
