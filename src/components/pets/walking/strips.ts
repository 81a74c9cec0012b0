import { after } from "@/platform/cleanup";

/** Phones refuse pictures that are wider than 4096 px. */
export const MOST_FRAMES = 32;
/** Twice as large as it is shown: sharp on phones, and smooth where the screen is coarse. */
export const FRAME_PX = 120;
/** Pets do the same few things again and again. A strip takes up to 2 MB. */
const MOST_RESTING = 16;
const KEPT_MS = 2 * 60_000;

/** All frames of a pose, side by side. */
export interface Strip {
  picture: HTMLCanvasElement;
  frames: number;
  /** Of one round. */
  seconds: number;
}

/** Those that no pet shows now, by what they show; the one used last at the end. */
const resting = new Map<string, Strip>();
let stopForgetting = () => {};

/** The strip, when it has been drawn before and no other pet shows it. */
export function takeStrip(name: string): Strip | undefined {
  const strip = resting.get(name);
  resting.delete(name);
  return strip;
}

/** Keeps a strip for the next pet that wants it, while there are pets about. */
export function restStrip(name: string, strip: Strip): void {
  resting.delete(name);
  resting.set(name, strip);
  stopForgetting();
  stopForgetting = after(KEPT_MS, () => resting.clear());
}

/**
 * A picture for a new strip. Once there are enough strips the oldest gives its own: new pictures would fill the memory
 * every few seconds, and the page stands still while the browser clears it up.
 */
export function takePicture(frameHeight: number): HTMLCanvasElement {
  const [oldest] = resting.size >= MOST_RESTING ? resting.keys() : [];
  const picture = (oldest && takeStrip(oldest)?.picture) || document.createElement("canvas");
  const width = MOST_FRAMES * FRAME_PX;
  if (picture.width !== width || picture.height !== frameHeight) {
    picture.width = width;
    picture.height = frameHeight;
  } else picture.getContext("2d")?.clearRect(0, 0, width, frameHeight);
  return picture;
}
