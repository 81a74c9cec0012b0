/**
 * Draws the flames of an aura as one animated picture. Only its opacity counts: each person's aura has its own colour.
 * An animation made of the page's own elements would cost time in each frame, all day long.
 */
import { writeFileSync } from "node:fs";
import { chromium } from "@playwright/test";
import { findChromium } from "../chromium.mjs";

const FILE = "src/components/people/aura/flames.webp";
/** The width of an aura around a picture in a list. */
const SIDE = 72;
const FRAME_MS = 66;
const FRAMES = 36;
/** Three flames burn; the first outline is used a second time, mirrored. */
const OUTLINES = [
  "M22.8 69C19.8 67.5 16.4 56.5 16.1 55C16.7 56.7 15.1 49.3 17 46.5C13.2 43.1 17.2 30.9 14.4 26.8C14.9 31.4 21.1 26.2 26.1 26.9C24.1 21.3 32 14.2 32.9 8.5C33.8 14.9 38.2 13.2 42 17.8C43.2 10.2 52.4 7.5 50.3 -0.1C49.7 8.4 62.3 11.6 62.4 19.2C67.2 14.9 72.9 16.7 71.9 10.6C70.7 17.4 80.8 25.9 77.5 31.4C82.1 31.7 84.7 36.4 87.4 32.8C86.9 36.8 86.9 48.5 83.2 51.2C84.7 53.6 83 58.7 83.8 57.3C83.3 58.9 79.9 68 77.2 69A33.2 33.2 0 0 1 22.8 69Z",
  "M24.6 71.3C22.3 70.4 18.8 62.7 18.1 61.6C18.5 62.8 16.5 58.1 17.3 55.8C14 53.6 15 42 14.8 39.2C15.6 42.3 16.4 36.6 20.2 35.4C16.5 30.6 23 20.5 19.9 14.9C20.2 21.2 28.3 18 33.4 21.2C32.2 13.8 41.2 8.5 42.9 0.9C43.7 9.3 48.7 9.7 51.2 16.8C54.5 9.5 63.2 9 66.7 1C66.8 9.9 72.6 16.1 70.4 23.8C75.7 21.7 80 25.2 79.7 20.2C78.5 25.8 85.9 36.7 81.9 40.8C85.3 42.2 85.6 46.1 87.3 43.4C86.7 46.4 85.5 56.5 82.2 58C82.9 60.1 80.7 63.7 81.4 62.7C81 63.9 77.6 70.7 75.4 71.3A33.2 33.2 0 0 1 24.6 71.3Z",
];

/** @param {{ outlines: string[], side: number, frames: number }} wanted @returns {Promise<string[]>} */
async function drawFrames({ outlines, side, frames }) {
  const pictures = await Promise.all(
    outlines.map(async (outline) => {
      const picture = new Image();
      const soft = `<filter id="soft"><feGaussianBlur stdDeviation="3"/></filter><path filter="url(#soft)" d="${outline}"/>`;
      const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="336" height="336" viewBox="-6 -6 112 112">${soft}</svg>`;
      picture.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
      await picture.decode();
      return picture;
    }),
  );
  const canvas = Object.assign(document.createElement("canvas"), { width: side, height: side });
  const context = /** @type {CanvasRenderingContext2D} */ (canvas.getContext("2d"));
  const between = (/** @type {number} */ from, /** @type {number} */ to, /** @type {number} */ share) =>
    from + (to - from) * share;

  return Array.from({ length: frames }, (_, frame) => {
    context.clearRect(0, 0, side, side);
    for (const [turn, picture] of [...pictures, pictures[0]].entries()) {
      // the flames rise and go out one after another
      const risen = (frame / frames + turn / 3) % 1;
      context.save();
      context.globalAlpha = Math.min(1, risen / 0.35, (1 - risen) / 0.4);
      context.translate(side / 2, side * (0.55 + between(0.03, -0.04, risen)));
      context.scale((turn === 2 ? -1 : 1) * between(0.94, 1.02, risen), between(0.94, 1.1, risen));
      context.drawImage(picture, -side / 2, -side * 0.55, side, side);
      context.restore();
    }
    const image = context.getImageData(0, 0, side, side);
    // nobody sees more than 16 steps of opacity in a flame, and the file gets smaller
    for (let at = 0; at < image.data.length; at += 4) {
      image.data.set([0, 0, 0, Math.round((image.data[at + 3] ?? 0) / 17) * 17], at);
    }
    context.putImageData(image, 0, 0);
    return canvas.toDataURL("image/webp", 0.1);
  });
}

/** @param {number} value */
const uint24 = (value) => Buffer.from([value & 255, (value >> 8) & 255, value >> 16]);

/** @param {string} name @param {Buffer[]} parts */
function chunk(name, ...parts) {
  const data = Buffer.concat(parts);
  const head = Buffer.alloc(8);
  head.write(name, "latin1");
  head.writeUInt32LE(data.length, 4);
  return Buffer.concat([head, data, Buffer.alloc(data.length % 2)]);
}

/** The chunks of a still that hold its pixels. @param {Buffer} still */
function pixelsOf(still) {
  const found = [];
  for (let at = 12; at < still.length; ) {
    const size = 8 + still.readUInt32LE(at + 4);
    const end = at + size + (size % 2);
    if (/^(ALPH|VP8 |VP8L)$/.test(still.toString("latin1", at, at + 4))) found.push(still.subarray(at, end));
    at = end;
  }
  return found;
}

const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
const stills = await page.evaluate(drawFrames, { outlines: OUTLINES, side: SIDE, frames: FRAMES });
await browser.close();

const size = Buffer.concat([uint24(SIDE - 1), uint24(SIDE - 1)]);
const frames = stills.map((url) => {
  // at the corner, in place of the one before
  const place = Buffer.concat([uint24(0), uint24(0), size, uint24(FRAME_MS), Buffer.from([2])]);
  return chunk("ANMF", place, ...pixelsOf(Buffer.from(url.split(",")[1] ?? "", "base64")));
});
const isAnimatedWithAlpha = Buffer.from([0x12, 0, 0, 0]);
const endless = Buffer.alloc(6);
const picture = [chunk("VP8X", isAnimatedWithAlpha, size), chunk("ANIM", endless), ...frames];
writeFileSync(FILE, chunk("RIFF", Buffer.from("WEBP"), ...picture));
