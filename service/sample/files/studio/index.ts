/** Called by `make.mjs` in a browser page; every picture comes back as a data address. */
import { disc, startSheet } from "./brush";
import { type FilmName, paintFrame } from "./films";
import { cat, paintPhoto } from "./scenes";
import { paintSpeaker } from "./speaker";

export function photo(number: number, width: number, height: number, type: string, quality: number): string {
  const sheet = startSheet(width, height, number + 1);
  paintPhoto(sheet, number);
  return sheet.canvas.toDataURL(type, quality);
}

export const frame = (name: FilmName, t: number, width: number, height: number, quality = 0.95): string =>
  paintFrame(name, t, width, height).toDataURL("image/jpeg", quality);

export const speaker = async (portrait: string, t: number, loud: number, size: number): Promise<string> =>
  (await paintSpeaker(portrait, t, loud, size)).toDataURL("image/jpeg", 0.95);

/** A cat and nothing around it. */
export function cutOut(): string {
  const sheet = startSheet(360, 360, 5);
  cat(sheet, 160, 335, 265, "#d98a45", 0.4);
  for (const side of [-1, 1]) {
    disc(sheet, 160 + side * 23, 112, 9, "#fff6dc", 11);
    disc(sheet, 160 + side * 23, 113, 4, "#2a2028", 9);
  }
  disc(sheet, 160, 130, 6, "#8a3f3c", 4);
  return sheet.canvas.toDataURL("image/png");
}

/** The same picture, not larger than this; a few pixels of it stand in until the real one is there. */
export async function shrink(address: string, longest: number, quality: number): Promise<string> {
  const picture = new Image();
  picture.src = address;
  await picture.decode();
  const scale = Math.min(1, longest / Math.max(picture.width, picture.height));
  const { canvas, ctx } = startSheet(
    Math.round(picture.width * scale),
    Math.round(picture.height * scale),
    1,
  );
  ctx.imageSmoothingQuality = "high";
  ctx.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL("image/webp", quality);
}
