import type { CSSProperties } from "react";
import { classes } from "./classes";
import { APP_ICONS, type Drawing, ICON_TRANSFORMS, type IconName } from "./icons";

interface MaskIconProps {
  name: IconName;
  /** Pixels: one number for a square, else width and height. */
  size?: number | readonly [width: number, height: number];
  className?: string;
  style?: CSSProperties;
}

/**
 * One of the app's own icons in the current text colour. Drawn in place: for a mask the browser would open each picture
 * as a document of its own, which takes longer than the whole list around it.
 */
export function MaskIcon({ name, size = 22, className, style }: MaskIconProps) {
  const [width, height] = typeof size === "number" ? [size, size] : size;
  const icon = APP_ICONS[name];
  const {
    path,
    box = "0 0 24 24",
    line = 1.75,
    fill,
  }: Drawing = typeof icon === "string" ? { path: icon } : icon;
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
