import type { CSSProperties } from "react";
import { classes } from "./classes";
import { APP_ICONS, ICON_TRANSFORMS, type IconName } from "./icons";

interface MaskIconProps {
  name: IconName;
  /** Pixels: one number for a square, else width and height. */
  size?: number | readonly [width: number, height: number];
  className?: string;
  style?: CSSProperties;
}

/**
 * One of the app's own icons in the current text colour. Drawn, not a mask over that colour: the browser keeps a page of
 * its own for each picture of a mask, and all of them together were an eighth of the client's memory.
 */
export function MaskIcon({ name, size = 22, className, style }: MaskIconProps) {
  const [width, height] = typeof size === "number" ? [size, size] : size;
  const { path, box = "0 0 24 24", line = 1.75, fill = false } = APP_ICONS[name];
  return (
    <svg
      aria-hidden
      viewBox={box}
      fill={fill ? "currentColor" : "none"}
      stroke="currentColor"
      strokeWidth={fill ? 1.25 : line}
      strokeLinecap="round"
      strokeLinejoin="round"
      className={classes("inline-block shrink-0 align-baseline", className)}
      style={{ width, height, transform: ICON_TRANSFORMS[name], ...style }}
    >
      <path d={path} />
    </svg>
  );
}
