import { costOf } from "./cost";
import { type Fields, isRecord, listIn } from "./records";

/** Shown in place of a picture that lies elsewhere. */
const NOTHING =
  "data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==";

/**
 * Program code ("expressions") stands as text under a name that otherwise holds numbers; the other two would become
 * the class and the id of an element in our page.
 */
const TEXTS_TO_DROP = ["x", "cl", "ln"];

/** Pictures of other types only have a size once they are drawn: it couldn't be checked before. */
const PICTURE = /^data:image\/(png|jpe?g|webp)[;,]/i;

/** No sticker needs larger numbers, and a player might never finish with them. */
const LARGEST_NUMBER = 100_000;

/** Rich stickers have some thousand shapes. */
const HIGHEST_COST = 50_000;

/** Removes all that isn't drawing, and limits numbers to what a screen could have. */
function tidy(fields: Fields): void {
  for (const name of TEXTS_TO_DROP) if (typeof fields[name] === "string") delete fields[name];
  delete fields.ef; // only one of the players has effects, and some of them never end
  for (const [name, value] of Object.entries(fields)) {
    if (isRecord(value)) tidy(value);
    else if (typeof value === "number" && Math.abs(value) > LARGEST_NUMBER) {
      fields[name] = Math.sign(value) * LARGEST_NUMBER;
    }
  }
}

interface CleanAnimation {
  /** As JSON. */
  text: string;
  /** The pictures in it, as data addresses. */
  pictures: string[];
}

/**
 * Anybody can send an animation, and the players run and fetch what stands in it: what remains draws shapes and
 * nothing else. Fails for what is no animation or one without end.
 */
export function cleanLottie(text: string): CleanAnimation {
  const animation: unknown = JSON.parse(text);
  if (!isRecord(animation) || !Array.isArray(animation.layers)) throw new Error("no animation");
  tidy(animation);
  if (!(costOf(animation) < HIGHEST_COST)) throw new Error("too much to draw");
  // a font's address becomes a style sheet or a script of the page
  if (isRecord(animation.fonts)) for (const font of listIn(animation.fonts.list)) delete font.fPath;
  const pictures: string[] = [];
  for (const asset of listIn(animation.assets)) {
    if (!("p" in asset)) continue;
    const isInside = typeof asset.p === "string" && PICTURE.test(asset.p);
    const p = isInside ? String(asset.p) : NOTHING;
    pictures.push(p);
    Object.assign(asset, { p, u: "", e: 1 });
  }
  return { text: JSON.stringify(animation), pictures };
}
