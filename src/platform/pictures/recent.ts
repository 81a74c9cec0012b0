import type { SyntheticEvent } from "react";
import { keepRecent } from "@/platform/recent";

const MOST_KEPT = 24;

/** The one shown longest ago first. */
const recent = new Map<string, HTMLImageElement>();

/**
 * For `onLoad`: keeps the picture in use. Whoever comes back to a chat would else see it decoded anew, and the browser
 * holds on to each of these decodings.
 */
export function keepPicture({ currentTarget }: SyntheticEvent<HTMLImageElement>): void {
  const { src, referrerPolicy } = currentTarget;
  if (src.startsWith("blob:")) return; // its author lets go of it
  const picture = recent.get(src) ?? Object.assign(new Image(), { referrerPolicy, src });
  keepRecent(recent, src, picture, MOST_KEPT);
}
