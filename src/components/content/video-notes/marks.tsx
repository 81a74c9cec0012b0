/*
 * Small marks laid over a note's triangle, placed by which way it points. They ignore the pointer,
 * so taps go to what lies beneath.
 */
import { classes, MaskIcon } from "@/components/kit";

/** The middle of a triangle's area lies a third above its base. */
export const middleOf = (flip: boolean): string => (flip ? "top-[36%]" : "top-[64%]");

/**
 * The icon takes 42% of the disc, rounded: 18 px in one of 44.
 */
export function PlaySign({ size, flip }: { size: number; flip: boolean }) {
  return (
    <span
      style={{ width: size, height: size }}
      className={classes(
        "pointer-events-none absolute left-1/2 grid -translate-1/2 place-items-center rounded-pill bg-black/30 text-white backdrop-blur-md",
        middleOf(flip),
      )}
    >
      <MaskIcon name="soundPlay" size={Math.round(size * 0.42)} />
    </span>
  );
}

/**
 * Lies along the base, where the triangle is widest: at the top when it points down.
 */
export function TimePill({ text, flip }: { text: string; flip: boolean }) {
  return (
    <span
      className={classes(
        "figures pointer-events-none absolute left-1/2 -translate-x-1/2 rounded-pill bg-black/45 px-1.5 py-0.5 text-tiny font-medium text-white",
        flip ? "top-2" : "bottom-2",
      )}
    >
      {text}
    </span>
  );
}
