/** Renders public/icon.svg at the sizes that systems ask for; assets/icons is the desktop shell's. */
import { readFileSync } from "node:fs";
import { chromium } from "@playwright/test";
import { findChromium } from "../chromium.mjs";

const drawing = readFileSync("public/icon.svg", "utf8");
/** Home screens of iPhones cut the corners themselves. */
const square = drawing.replace('rx="72"', "");

const browser = await chromium.launch({ executablePath: findChromium() });
for (const [name, size, svg] of /** @type {const} */ ([
  ["public/icon-64", 64, drawing],
  ["public/icon-192", 192, drawing],
  ["public/icon-512", 512, drawing],
  ["public/notification-icon", 192, drawing],
  ["public/apple-touch-icon", 180, square],
  ["assets/icons/512x512", 512, drawing],
  ["assets/icons/32x32", 32, drawing],
])) {
  const page = await browser.newPage({ viewport: { width: size, height: size } });
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${svg}`);
  await page.screenshot({ path: `${name}.png`, omitBackground: true });
  await page.close();
}
await browser.close();
