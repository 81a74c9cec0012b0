import { roundedTrianglePath } from "@/components/media/triangle";

const SAMPLES = 240;
const REACH_PX = 36;

/** The outline as a thing to measure along; it needn't stand in the page. */
function outlineOf(size: number, flip: boolean): SVGPathElement {
  const path = document.createElementNS("http://www.w3.org/2000/svg", "path");
  path.setAttribute("d", roundedTrianglePath(size, size, flip));
  return path;
}

/** Points at equal distances along the rim: asking the outline itself with every move would be slow. */
export function sampleRim(size: number, flip: boolean): DOMPoint[] {
  const path = outlineOf(size, flip);
  const length = path.getTotalLength();
  return Array.from(
    { length: SAMPLES },
    (_, at) => path.getPointAtLength((at / SAMPLES) * length) as DOMPoint,
  );
}

/** How far along the rim the place lies, 0 to 1; null when it isn't near the rim. */
export function rimFraction(
  points: readonly { x: number; y: number }[],
  x: number,
  y: number,
): number | null {
  let nearest = REACH_PX;
  let found: number | null = null;
  for (const [at, point] of points.entries()) {
    const distance = Math.hypot(point.x - x, point.y - y);
    if (distance > nearest || (found !== null && distance === nearest)) continue;
    nearest = distance;
    found = at / points.length;
  }
  return found;
}
