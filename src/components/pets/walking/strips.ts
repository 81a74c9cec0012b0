import { after } from "@/platform/cleanup";

/** Phones refuse pictures that are wider than 4096 px. */
export const MOST_FRAMES = 32;
/** Strips are kept for the next time, since pets repeat a few poses. On fine screens one takes 2 MB. */
const MOST_RESTING = 16;
const KEPT_MS = 2 * 60_000;

/** All frames of a pose, side by side. */
export interface Strip {
  picture: HTMLCanvasElement;
  frames: number;
  /** Of one round. */
  seconds: number;
}

/** Strips that no pet shows now, by name; the one used last stands at the end. */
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
export function takePicture(width: number, height: number): HTMLCanvasElement {
  const [oldest] = resting.size >= MOST_RESTING ? resting.keys() : [];
  const picture = (oldest && takeStrip(oldest)?.picture) || document.createElement("canvas");
  if (picture.width !== width || picture.height !== height) Object.assign(picture, { width, height });
  else picture.getContext("2d")?.clearRect(0, 0, width, height);
  return picture;
}
