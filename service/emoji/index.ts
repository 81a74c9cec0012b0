/**
 * What the service shows of standard emoji: pictures, and an animation that plays once for each. The artwork is that of
 * Noto Emoji (Google, Apache License 2.0) as packed by @svgmoji/noto; how it moves is drawn up here.
 */
import { refuse } from "../context";
import { drawEmoji } from "./artwork";
import { motionOf } from "./choosing";
import { animate } from "./lottie";

const FOR_GOOD = { "Cache-Control": "public, max-age=31536000" };

const pictureOf = (code: string): string => drawEmoji(code) ?? refuse(404, "Нет такого эмодзи");

export const emojiPicture = (code: string): Response =>
  new Response(pictureOf(code), { headers: { ...FOR_GOOD, "Content-Type": "image/svg+xml" } });

export const emojiAnimation = (code: string): Response =>
  Response.json(animate(pictureOf(code), motionOf(code)), { headers: FOR_GOOD });
