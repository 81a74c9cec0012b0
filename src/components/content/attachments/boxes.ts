import type { CSSProperties } from "react";

/** A picture's own size in pixels. */
export interface MediaDims {
  w: number;
  h: number;
}

const TALLEST_PX = 420;

export const mediaDims = (width?: number | null, height?: number | null): MediaDims | null =>
  width && height && width > 0 && height > 0 ? { w: width, h: height } : null;

/** The size in which it fits the box; never larger than it is. */
export function fitMediaBox({ w, h }: MediaDims, maxWidth = 240, maxHeight = 192) {
  const scale = Math.min(maxWidth / w, maxHeight / h, 1);
  return { width: Math.round(w * scale), height: Math.round(h * scale) };
}

/** In a bubble. Known before the medium loads, so that the feed doesn't jump; `fallback` is for unknown sizes. */
export function messageMediaBoxStyle(
  dims: MediaDims | null | undefined,
  maxWidth: number,
  maxHeight: number,
  fallback: { width: number; height: number },
): CSSProperties {
  if (!dims) return fallback;
  return {
    width: "100%",
    minWidth: `min(${fitMediaBox(dims, maxWidth, maxHeight).width}px, 62vw)`,
    aspectRatio: `${dims.w} / ${dims.h}`,
    maxHeight: TALLEST_PX,
  };
}

/** Across a post. */
export function postMediaBoxStyle(dims: MediaDims | null | undefined, fallback: number): CSSProperties {
  if (!dims) return { width: "100%", height: fallback };
  return {
    width: "100%",
    aspectRatio: `${dims.w} / ${dims.h}`,
    maxHeight: `min(${dims.h}px, (100vw - 32px) * 4 / 3, 75vh)`,
  };
}
