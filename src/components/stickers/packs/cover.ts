import { mediaUrl } from "@/server/api";
import { getActiveTheme } from "@/stores/theme";
import outlinedCover from "./pack-cover-outlined.webp";

/** A colour of the theme, which keeps them as "165 32% 27%". */
function readThemeHsl(property: string, fallback: string): string {
  const value = getComputedStyle(document.documentElement).getPropertyValue(property).trim();
  const [, hue, saturation, lightness] = /^(-?[\d.]+)(?:deg)?\s+([\d.]+%)\s+([\d.]+%)/.exec(value) ?? [];
  return hue ? `hsl(${hue}, ${saturation}, ${lightness})` : fallback;
}

/** "Music note" of the Material icons, Apache 2.0. */
const NOTE = "M12 3v10.55c-.59-.34-1.27-.55-2-.55-2.21 0-4 1.79-4 4s1.79 4 4 4 4-1.79 4-4V7h4V3h-6z";

/** Shared by all packs of a list, until the theme changes. */
let latest = { colours: "", url: "" };

function generatedPackCover(): string {
  const deep = readThemeHsl("--primary-deep", "hsl(165, 32%, 27%)");
  const light = readThemeHsl("--primary", "hsl(74, 85%, 68%)");
  const colours = deep + light;
  if (latest.colours !== colours) {
    const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96"><rect width="96" height="96" rx="24" fill="${deep}"/><circle cx="78" cy="18" r="34" fill="${light}" opacity="0.38"/><circle cx="14" cy="86" r="24" fill="${light}" opacity="0.2"/><path transform="translate(19.2 19.2) scale(2.4)" fill="#fff" fill-opacity="0.95" d="${NOTE}"/></svg>`;
    latest = { colours, url: `data:image/svg+xml;utf8,${encodeURIComponent(picture)}` };
  }
  return latest.url;
}

/**
 * The picture of a sound pack: its own, else one in the theme's colours. Call it while drawing in a component that
 * uses the theme, or an old colour stays.
 */
export function packCoverUrl(cover: string | null | undefined): string {
  if (cover) return mediaUrl(cover);
  return getActiveTheme().shape.style === "outlined" ? outlinedCover : generatedPackCover();
}
