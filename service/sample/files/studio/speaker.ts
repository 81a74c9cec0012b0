import { startSheet } from "./brush";

/** Places in the drawing of a face that move when somebody speaks. */
const MOUTH = /<path d="M43 54\.5c3 3 7 3 10 0"[^>]*>/;
const EYES = /<circle cx="(41\.5|54\.5)" cy="45" r="1\.7"\/>/g;
const POSES = 4;

const pictures = new Map<string, Promise<HTMLImageElement>>();

/** The portrait with its mouth open so far, 0 to 3, and its eyes open or shut. */
function pose(portrait: string, open: number, isBlinking: boolean): Promise<HTMLImageElement> {
  const mouth = `<ellipse cx="48" cy="55.5" rx="${4.2 - open * 0.4}" ry="${open * 1.25}" fill="#8a3a3c"/>`;
  const drawing = portrait
    .replace(MOUTH, (smile) => (open === 0 ? smile : mouth))
    .replace(EYES, (eye, x) => (isBlinking ? `<ellipse cx="${x}" cy="45.3" rx="1.9" ry="0.4"/>` : eye))
    .replace('width="256" height="256"', 'width="480" height="480"');
  const known = pictures.get(drawing);
  if (known) return known;
  const picture = new Image();
  picture.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
  const loading = picture.decode().then(() => picture);
  pictures.set(drawing, loading);
  return loading;
}

/** Somebody holds the camera at arm's length and talks; `loud` is the voice at this moment, 0 to 1. */
export async function paintSpeaker(
  portrait: string,
  t: number,
  loud: number,
  size: number,
): Promise<HTMLCanvasElement> {
  const { canvas, ctx } = startSheet(size, size, 1);
  const open = Math.min(POSES - 1, Math.round(loud * POSES));
  const face = await pose(portrait, open, (t + 1) % 2.7 < 0.12);
  ctx.translate(size / 2 + Math.sin(t * 1.1) * size * 0.018, size * (0.56 + 0.012 * Math.sin(t * 1.7)));
  ctx.rotate(0.035 * Math.sin(t * 0.9));
  ctx.scale(1.22, 1.22);
  ctx.drawImage(face, -size / 2, -size / 2, size, size);
  return canvas;
}
