import { keepRecent } from "@/platform/recent";
import { readImage, storeImage } from "@/server/cache";

/** Still pictures of animations, so that one that waits for its turn is never blank. */
interface StickerPoster {
  /** A PNG as a data address. */
  url: string;
  /** Device pixels. */
  w: number;
  /** The first or last frame of a loop: the player goes on from it without a jump. */
  isSeam: boolean;
}

const MOST_KEPT = 300;
/** A picture may be this much smaller than its place. */
const LEAST_SHARE = 0.75;

const posters = new Map<string, StickerPoster>();
/** Last frames that are still to be made into posters. */
const frames = new Map<string, HTMLCanvasElement>();
let isWorking = false;

export const serves = (poster: Pick<StickerPoster, "w">, width: number): boolean =>
  poster.w >= LEAST_SHARE * width;

/** Its name in the local database. Holds the width, which a place also has at the next start. */
const storedName = (url: string, width: number): string => `still ${width} ${url}`;

/** The picture of an earlier run, for a place that is still blank. */
export async function findStoredPoster(url: string, width: number): Promise<StickerPoster | undefined> {
  const stored = await readImage(storedName(url, width));
  if (!stored) return undefined;
  const poster = { url: await stored.text(), w: width, isSeam: false };
  storePoster(url, poster);
  return poster;
}

export function findPoster(url: string, width: number): StickerPoster | undefined {
  const frame = frames.get(url);
  if (frame) encode(url, frame);
  const poster = posters.get(url);
  return poster && serves(poster, width) ? poster : undefined;
}

function storePoster(url: string, poster: StickerPoster): void {
  if ((posters.get(url)?.w ?? 0) > poster.w) return;
  keepRecent(posters, url, poster, MOST_KEPT);
}

/** Takes some milliseconds of the page's own time. */
function encode(url: string, canvas: HTMLCanvasElement, isSeam = false): StickerPoster | undefined {
  frames.delete(url);
  try {
    const poster = { url: canvas.toDataURL("image/png"), w: canvas.width, isSeam };
    const isNew = !posters.has(url);
    storePoster(url, poster);
    if (isNew) void storeImage(storedName(url, poster.w), new Blob([poster.url]));
    return poster;
  } catch {
    return undefined; // the sticker goes without
  }
}

export const makePoster = encode;

/** For what has left the view: a fling takes out many at once, so their pictures are made one a frame. */
export function makePosterLater(url: string, canvas: HTMLCanvasElement): void {
  const copy = document.createElement("canvas");
  copy.width = canvas.width;
  copy.height = canvas.height;
  copy.getContext("2d", { willReadFrequently: true })?.drawImage(canvas, 0, 0);
  frames.set(url, copy);
  if (!isWorking) workOn();
}

function workOn(): void {
  isWorking = frames.size > 0;
  if (!isWorking) return;
  requestAnimationFrame(() => {
    const [next] = frames;
    if (next) encode(...next);
    workOn();
  });
}
