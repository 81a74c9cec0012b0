export interface LiquidPillSize {
  w: number;
  h: number;
}

export interface PillRoom {
  minWidth: number;
  minHeight: number;
  padX: number;
  padY: number;
}

/** What the pill around a content of this size measures. */
export const pillSizeFor = (content: LiquidPillSize, room: PillRoom): LiquidPillSize => ({
  w: Math.max(room.minWidth, Math.ceil(content.w) + 2 * room.padX),
  h: Math.max(room.minHeight, Math.ceil(content.h) + 2 * room.padY),
});

/** Squash and stretch after a change that one notices; null after a smaller one. */
export function wobbleFor(before: LiquidPillSize, next: LiquidPillSize): Keyframe[] | null {
  const [dw, dh] = [next.w - before.w, next.h - before.h];
  if (Math.abs(dw) <= 6 && Math.abs(dh) <= 4) return null;
  const isWidening = Math.abs(dw) >= Math.abs(dh) ? dw > 0 : dh < 0;
  return [
    { scale: "1 1" },
    { scale: isWidening ? "1.035 0.93" : "0.97 1.06", offset: 0.3 },
    { scale: isWidening ? "0.99 1.03" : "1.015 0.98", offset: 0.6 },
    { scale: "1 1" },
  ];
}
