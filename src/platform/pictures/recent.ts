import type { SyntheticEvent } from "react";
import { keepRecent } from "@/platform/recent";

const MOST_KEPT = 24;

/** The one shown longest ago first. */
const recent = new Map<string, HTMLImageElement>();

/**
 * For `onLoad`: keeps the picture in memory. Otherwise the browser decodes it anew whenever the user comes back to its
 * chat, and holds on to each decoding.
 */
export function keepPicture({ currentTarget }: SyntheticEvent<HTMLImageElement>): void {
  const { src, referrerPolicy } = currentTarget;
  if (src.startsWith("blob:")) return; // revoked by the code that made it
  const picture = recent.get(src) ?? Object.assign(new Image(), { referrerPolicy, src });
  keepRecent(recent, src, picture, MOST_KEPT);
}
