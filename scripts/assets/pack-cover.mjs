/** Draws the cover of sound packs for outlined themes: hard lines and hard shadows. */
import { writeFileSync } from "node:fs";
import { chromium } from "@playwright/test";
import { findChromium } from "../chromium.mjs";

const SIDE = 256;
const line = 'stroke="#121212" stroke-width="5" stroke-linejoin="round" stroke-linecap="round"';
const notes =
  "M38 66V30l32-7v36M38 66a8.5 7 -14 1 1 -17 3a8.5 7 -14 1 1 17 -3zM70 59a8.5 7 -14 1 1 -17 3a8.5 7 -14 1 1 17 -3z";
/**
 * Drawn in units of a 96-wide viewBox and scaled to SIDE, so a stroke of 5 comes out about 13
 * pixels wide. Dot 9 falls in column 2, row 1, at (32, 16). The dark disc lies 5 units right of
 * and below the light one and comes first, so only its rim shows as a shadow.
 */
const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96" width="${SIDE}" height="${SIDE}">
<rect width="96" height="96" fill="#FFAE00"/>
<g fill="#121212" opacity=".16">${Array.from({ length: 49 }, (_, i) => `<circle cx="${(i % 7) * 16}" cy="${Math.floor(i / 7) * 16}" r="2"/>`).join("")}</g>
<circle cx="52" cy="52" r="33" fill="#121212"/>
<circle cx="47" cy="47" r="33" fill="#D9C7FF" ${line}/>
<path d="${notes}" fill="#21C45D" ${line}/>
<path d="M38 38l32-7" fill="none" ${line}/>
</svg>`;

const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
/**
 * The function runs inside the page and can't see this module's constants, hence the argument. The
 * SVG is percent-encoded because a bare # of a colour would end the data URL.
 */
const address = await page.evaluate(
  async ({ url, side }) => {
    const image = new Image();
    image.src = url;
    // Without this wait the canvas could be drawn before the picture is ready.
    await image.decode();
    const canvas = Object.assign(document.createElement("canvas"), { width: side, height: side });
    canvas.getContext("2d")?.drawImage(image, 0, 0, side, side);
    return canvas.toDataURL("image/webp", 0.9);
  },
  { url: `data:image/svg+xml,${encodeURIComponent(picture)}`, side: SIDE },
);
await browser.close();
const file = "src/components/stickers/packs/pack-cover-outlined.webp";
writeFileSync(file, Buffer.from(address.slice(address.indexOf(",") + 1), "base64"));
