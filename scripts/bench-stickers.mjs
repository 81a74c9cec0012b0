/** The panel beside the field, and many stickers that move at once. The service holds its sample data. */

import { fileURLToPath } from "node:url";
import { runnerImport } from "vite";

const CROWD = 60;
const CROWD_SECONDS = 10;
const OPENINGS = 7;
const WORDS = ["привет", "котик", "праздник"];

const wait = (/** @type {number} */ ms) => new Promise((resolve) => setTimeout(resolve, ms));

/** The time from the click that opened the panel until a picture stands in each of its stickers that one can see. */
const whenStickersStand = () =>
  new Promise((resolve) => {
    const isDrawn = (/** @type {Element} */ cell) => {
      const box = cell.querySelector("[role=img], img, video");
      if (box instanceof HTMLImageElement) return box.complete;
      return Boolean(box?.querySelector("canvas, video") || box?.style.backgroundImage);
    };
    const look = () => {
      const cells = [...document.querySelectorAll("[data-sticker]")];
      const foot = cells[0]?.closest(".overflow-y-auto")?.getBoundingClientRect().bottom ?? 0;
      const seen = cells.filter((cell) => cell.getBoundingClientRect().top < foot);
      if (seen.length > 0 && seen.every(isDrawn)) resolve(performance.now() - window.probe.clickedAt);
      else requestAnimationFrame(look);
    };
    look();
  });

/**
 * Milliseconds of each opening after the first.
 * @param {import("./bench-page.mjs").BenchPage} page @param {string} chatRow
 */
export async function timeOpenings(page, chatRow) {
  await page.run(() => localStorage.setItem("velk:picker-tab", "stickers"));
  await page.click(chatRow);
  await wait(2000);
  const times = [];
  for (let at = 0; at <= OPENINGS; at++) {
    await page.click('button[aria-label="Стикеры"]');
    times.push(await page.run(whenStickersStand));
    await wait(1500);
    await page.click('button[aria-label="Стикеры"]');
    await wait(300);
  }
  return times.slice(1);
}

/** Puts all stickers of a pack's page side by side into the window. @param {import("./bench-page.mjs").BenchPage} page */
export async function showCrowd(page) {
  const count = await page.run(async () => {
    const style = document.createElement("style");
    style.textContent = `main > div { max-width: none !important } main > div > :not(:last-child) { display: none }
      main > div > :last-child { grid-template-columns: repeat(12, minmax(0, 1fr)) !important }`;
    document.head.append(style);
    const stickers = () => document.querySelectorAll("main [role=img]").length;
    for (let tries = 0; tries < 100 && stickers() < 60; tries++)
      await new Promise((resolve) => setTimeout(resolve, 100));
    return stickers();
  });
  if (count < CROWD) throw new Error(`Only ${count} stickers are in the page`);
  await wait(4000);
}

/** The share of a core that the page takes for a while, in percent. @param {import("./bench-page.mjs").BenchPage} page */
export async function readShare(page) {
  const before = await page.readMetrics();
  await wait(CROWD_SECONDS * 1000);
  const after = await page.readMetrics();
  return ((after.ProcessTime - before.ProcessTime) / CROWD_SECONDS) * 100;
}

/** Milliseconds of each letter typed, among 2,000 stickers. */
export async function timeSearch() {
  const source = fileURLToPath(new URL("../src", import.meta.url));
  const { module } = await runnerImport(`${source}/stores/stickers/searching.ts`, {
    resolve: { alias: { "@": source } },
  });
  const { searchStickers } = /** @type {typeof import("../src/stores/stickers/searching")} */ (module);
  const index = Array.from({ length: 2000 }, (_, at) => ({
    id: String(at),
    file_url: "",
    emoji: at % 3 ? "🔥" : undefined,
    keyword: `${WORDS[at % WORDS.length]}${at % 50}`,
    pack: "",
  }));
  return WORDS.flatMap((word) =>
    [...word].map((_, at) => {
      const begin = performance.now();
      searchStickers(index, word.slice(0, at + 1));
      return performance.now() - begin;
    }),
  );
}
