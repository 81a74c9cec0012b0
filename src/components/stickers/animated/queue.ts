/** So much of a frame may go into still pictures: with more, what moves beside them would stumble. */
const SHARE_MS = 8;

interface Limits {
  animations: number;
  /** Sum of the playing animations' weights, in characters of their texts. */
  weight: number;
}
const isTouch = globalThis.matchMedia?.("(pointer: coarse)").matches ?? false;
const LIMITS: Limits = isTouch
  ? { animations: 16, weight: 10_000_000 }
  : { animations: 40, weight: 20_000_000 };

/** An animation that takes turns with the others. */
export interface Queued {
  /** What it costs while it plays. */
  readonly weight: number;
  /** Its turn has come. */
  start(): void;
  /** Pauses the animation or lets it go on; false when it has no player. */
  hold(isHeld: boolean): boolean;
  readonly needsPoster: boolean;
  drawPoster(): Promise<void>;
}

const waitingSlots: Queued[] = [];
const liveSlots = new Set<Queued>();
const heldSlots = new Set<Queued>();
let liveWeight = 0;
let isDrawingPosters = false;

/** Whether one more may play. The first always may, however heavy. */
const mayStart = (weight: number): boolean =>
  liveSlots.size === 0 || (liveSlots.size < LIMITS.animations && liveWeight + weight <= LIMITS.weight);

/** Starts what has waited longest, as far as there is room. Lighter ones don't overtake, or heavy ones never play. */
export function runSlotQueue(): void {
  for (let head = waitingSlots[0]; head && mayStart(head.weight); head = waitingSlots[0]) {
    waitingSlots.shift();
    liveSlots.add(head);
    liveWeight += head.weight;
    head.start();
  }
  void drawPosters();
}

export function joinQueue(slot: Queued): void {
  waitingSlots.push(slot);
  runSlotQueue();
}

/** Whether it was there. */
export function leaveQueue(slot: Queued): boolean {
  const at = waitingSlots.indexOf(slot);
  if (at >= 0) waitingSlots.splice(at, 1);
  return at >= 0;
}

export const isAnyWaiting = (): boolean => waitingSlots.length > 0;

/** Gives up its place among those that play; who comes next is for `runSlotQueue`. */
export function leaveLive(slot: Queued): void {
  heldSlots.delete(slot);
  if (liveSlots.delete(slot)) liveWeight -= slot.weight;
}

const beginFrame = (): Promise<number> =>
  new Promise((resolve) => requestAnimationFrame(() => resolve(performance.now())));

const findBlank = (): Queued | undefined =>
  heldSlots.size > 0 ? undefined : waitingSlots.find((slot) => slot.needsPoster);

/** Draws still pictures for waiting animations that have none, as many a frame as `SHARE_MS` allows. */
async function drawPosters(): Promise<void> {
  if (isDrawingPosters || !findBlank()) return;
  isDrawingPosters = true;
  let begun = await beginFrame();
  for (let next = findBlank(); next; next = findBlank()) {
    await next.drawPoster();
    if (performance.now() - begun > SHARE_MS) begun = await beginFrame();
  }
  isDrawingPosters = false;
}

/** Stops every animation where it is, for as long as something covers the screen. */
export function holdAnimatedStickers(isHeld: boolean): void {
  if (isHeld) {
    for (const slot of liveSlots) if (slot.hold(true)) heldSlots.add(slot);
    return;
  }
  for (const slot of heldSlots) slot.hold(false);
  heldSlots.clear();
  void drawPosters();
}
