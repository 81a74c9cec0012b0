/** The panel beside the field, and many stickers that move at once. */
import { fileURLToPath } from "node:url";
import { runnerImport } from "vite";
import { median, ms, note, wait } from "./figures.mjs";
import { noteTasks } from "./tasks.mjs";
import { ask, client, newestChats, openBrowser, openClient, refill, rowOf, watchTasks } from "./world.mjs";

const ROUNDS = 3;
const CROWD = 60;
const CROWD_SECONDS = 10;
const OPENINGS = 7;
const WORDS = ["привет", "котик", "праздник"];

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
 * @param {import("./page.mjs").BenchPage} page @param {string} chatRow
 */
async function timeOpenings(page, chatRow) {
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

/** Puts all stickers of a pack's page side by side into the window. @param {import("./page.mjs").BenchPage} page */
async function showCrowd(page) {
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

/** The share of a core that the page takes for a while, in percent. @param {import("./page.mjs").BenchPage} page */
async function readShare(page) {
  const before = await page.readMetrics();
  await wait(CROWD_SECONDS * 1000);
  const after = await page.readMetrics();
  return ((after.ProcessTime - before.ProcessTime) / CROWD_SECONDS) * 100;
}

/** Milliseconds of each letter typed, among 2,000 stickers. */
async function timeSearch() {
  const source = fileURLToPath(new URL("../../src", import.meta.url));
  const { module } = await runnerImport(`${source}/stores/stickers/searching.ts`, {
    resolve: { alias: { "@": source } },
  });
  const { searchStickers } = /** @type {typeof import("../../src/stores/stickers/searching")} */ (module);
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

/** Runs last, since it fills the service with other data. */
export async function measureStickers() {
  const letters = await timeSearch();
  note("A letter among 2,000 stickers with keywords", `${Math.max(...letters).toFixed(1)} ms`, "5 ms");

  await refill("sample");
  const [newest] = await newestChats(1);
  const panel = await openClient();
  const openings = await timeOpenings(panel, rowOf(newest));
  await panel.close();
  note("Opening the sticker panel again until its stickers stand", ms(median(openings)), "100 ms");

  const packs = await ask("anna", "/sticker-packs/my_packs/");
  const figures = packs
    .map((/** @type {any} */ entry) => entry.pack ?? entry)
    .find((/** @type {any} */ { name }) => name === "Фигуры");
  const crowd = await openBrowser("anna");
  await crowd.timeLoad(`${client.origin}/stp/${figures.id}`, "main header [role=img]");
  await showCrowd(crowd);
  const tasks = [];
  for (let round = 0; round < ROUNDS; round++) tasks.push(await watchTasks(crowd, () => wait(3000)));
  noteTasks("60 stickers that move, longest task", tasks, "50 ms");
  note("60 stickers that move, share of a core", `${Math.round(await readShare(crowd))} %`, "60 %");
  await crowd.close();
}
