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

/** One of the app's own icons in the current text colour. */
export function MaskIcon({ name, size = 22, className, style }: MaskIconProps) {
  const [width, height] = typeof size === "number" ? [size, size] : size;
  const mask = `url("${APP_ICONS[name]}") center / contain no-repeat`;
  return (
    <span
      aria-hidden
      className={classes("inline-block shrink-0 bg-current", className)}
      style={{ width, height, mask, WebkitMask: mask, transform: ICON_TRANSFORMS[name], ...style }}
    />
  );
}
