import { readStoredJson, writeStored } from "@/platform/storage";

/** Where the folded app waits: at one of the two sides, `y` pixels below the window's top. */
interface BubblePlace {
  side: "left" | "right";
  y: number;
}

export const BUBBLE_SIZE = 56;
const KEY = "velk:miniapp-bubble";
/** Headers stand above, the composer below. */
const MIN_TOP = 72;
const MIN_BELOW = 140;
const FIRST_BELOW = 260;

export const clampTop = (y: number, height: number): number =>
  Math.max(MIN_TOP, Math.min(height - MIN_BELOW, y));

export function storedBubblePlace(height: number): BubblePlace {
  const stored = readStoredJson(KEY) as Partial<BubblePlace> | null | undefined;
  const isSide = stored?.side === "left" || stored?.side === "right";
  return isSide && Number.isFinite(stored.y)
    ? { side: stored.side!, y: stored.y! }
    : { side: "right", y: height - FIRST_BELOW };
}

/** The place for a bubble that was let go at this point; it is remembered. */
export function dropBubble(point: { x: number; y: number }, width: number, height: number): BubblePlace {
  const place: BubblePlace = {
    side: point.x < width / 2 ? "left" : "right",
    y: clampTop(point.y - BUBBLE_SIZE / 2, height),
  };
  writeStored(KEY, JSON.stringify(place), "device");
  return place;
}
