/** Draws sheets of a species with the client's own animation player, to be looked at: .local/pets/<species>-*.png */
import { mkdirSync, readFileSync } from "node:fs";
import { chromium } from "@playwright/test";
import { findChromium } from "../../chromium.mjs";
import { dressed } from "./look.mjs";

/**
 * Loads the finished pack of a species and opens one browser page that serves for all sheets. For
 * each sex in the manifest it lays out rows of pictures for four kinds of sheet: film, large,
 * coats and accessories. Each draw replaces the page's content, lets the player render every cell
 * and saves a screenshot. Because the draws share that page, they must be awaited one after
 * another.
 */
const FOLDER = ".local/pets";
const GROUNDS = { light: "#eef1f6", dark: "#12141a" };

/**
 * One picture of a sheet: a pose at a share of its loop.
 * @typedef {{ pose: string, time?: number, coat?: string, sex?: string, acc?: string[], scale?: number, ground?: keyof typeof GROUNDS }} Picture
 */

/** @param {string} species @param {string[]} [wanted] names of sheets, else all */
export async function drawSheets(species, wanted) {
  const read = (/** @type {string} */ file) =>
    JSON.parse(readFileSync(`public/pets/${species}/${file}`, "utf8"));
  const pack = read("manifest.json");
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage();
  mkdirSync(FOLDER, { recursive: true });

  /** @param {string} name @param {{ title: string, pictures: Picture[] }[]} rows */
  async function draw(name, rows) {
    // Words match from the start of a name: "film" draws the film of every sex, "film-f" just one.
    // An absent or empty list draws all.
    if (wanted?.length && !wanted.some((word) => name.startsWith(word))) return;
    // Everything the page needs is settled here, colours included. Each picture reads its file
    // anew, so it is dressed from a fresh object.
    const cells = rows.map(({ title, pictures }) => ({
      title,
      pictures: pictures.map(({ pose, time = 0, scale = 0.5, ground = "light", ...look }) => ({
        animation: JSON.stringify(dressed(read(fileOf(pack, pose, look.sex)), pack, look)),
        time,
        scale,
        ground: GROUNDS[ground],
        bubble: ground === "light" ? "#fff" : "#2a2e38",
      })),
    }));
    await page.setContent(
      `<style>body{margin:0;font:11px sans-serif;display:inline-block}section{display:flex;align-items:end;border-bottom:1px solid #ccc}
      b{width:56px;overflow:hidden}i{display:block;position:relative;overflow:hidden}u{position:absolute;left:3px;right:3px;bottom:0;border-radius:8px 8px 0 0}</style>`,
    );
    // This must follow setContent, which replaces the document, and precede evaluate, which takes
    // lottie from the window. The path is relative to the working directory.
    await page.addScriptTag({ path: "node_modules/lottie-web/build/player/lottie_light.js" });
    // The callback runs inside the page and can't reach variables of this module; it sees only the
    // cells handed over as its argument.
    await page.evaluate((rows) => {
      const { lottie } = /** @type {any} */ (window);
      const make = (/** @type {string} */ tag, /** @type {Element} */ parent, style = {}) => {
        const element = parent.appendChild(document.createElement(tag));
        Object.assign(element.style, style);
        return element;
      };
      for (const { title, pictures } of rows) {
        const row = make("section", document.body);
        make("b", row).textContent = title;
        for (const { animation, time, scale, ground, bubble } of pictures) {
          // At scale 0.5 a cell is 100 by 120 pixels and its bottom strip 20 high. The strip is
          // added before the player's box, so the animal is painted over it.
          const [width, height] = [200 * scale, 240 * scale].map((side) => `${side}px`);
          const cell = make("i", row, { width, height, background: ground });
          make("u", cell, { height: `${40 * scale}px`, background: bubble });
          const box = make("div", cell, { position: "absolute", inset: "0" });
          const animationData = JSON.parse(animation);
          const player = lottie.loadAnimation({
            container: box,
            renderer: "svg",
            autoplay: false,
            animationData,
          });
          // With true the position counts in frames: time 0.25 of a loop with op 60 stops at frame
          // 15.
          player.goToAndStop(time * animationData.op, true);
        }
      }
    }, cells);
    // The body is an inline-block, so it shrinks to its rows and the picture has no empty margin.
    const body = await page.$("body");
    await body?.screenshot({ path: `${FOLDER}/${species}-${name}.png` });
  }

  const poses = Object.keys(pack.poses);
  const coats = Object.keys(pack.coats);
  const both = /** @type {const} */ (["light", "dark"]);
  for (const sex of pack.sexes) {
    // An accessory without a sex list suits everybody; a false from includes stays false, since ??
    // replaces only null and undefined.
    const wearable = Object.keys(pack.accessories).filter(
      (id) => pack.accessories[id].sex?.includes(sex) ?? true,
    );
    // Eight steps run from 0 to 7/8; the end of the loop is left out because it looks like its
    // start.
    const film = poses.map((pose) => ({
      title: pose,
      pictures: [
        ...Array.from({ length: 8 }, (_, step) => ({ pose, sex, time: step / 8, scale: 0.6 })),
        ...both.map((ground) => ({ pose, sex, scale: 0.3, ground })),
      ],
    }));
    await draw(`film-${sex}`, film);
    // Six poses to a row; the third row takes all that remain and exists only from the thirteenth
    // pose on.
    await draw(`large-${sex}`, [
      { title: "", pictures: poses.slice(0, 6).map((pose) => ({ pose, sex, scale: 1 })) },
      { title: "", pictures: poses.slice(6, 12).map((pose) => ({ pose, sex, scale: 1 })) },
      ...(poses[12]
        ? [{ title: "", pictures: poses.slice(12).map((pose) => ({ pose, sex, scale: 1 })) }]
        : []),
    ]);
    // Not every species has each of the three larger poses, so those absent from the manifest are
    // dropped before their files are looked up.
    await draw(
      `coats-${sex}`,
      coats.map((coat) => ({
        title: coat,
        pictures: both.flatMap((ground) => [
          ...["sit", "walk", "sulk"]
            .filter((pose) => pack.poses[pose])
            .map((pose) => ({ pose, sex, coat, scale: 0.5, ground })),
          ...poses.slice(0, 9).map((pose) => ({ pose, sex, coat, scale: 0.3, ground })),
        ]),
      })),
    );
    // The empty list in front gives a first row with nothing worn, titled "bare".
    await draw(
      `acc-${sex}`,
      [[], ...wearable.map((id) => [id])].map((acc) => ({
        title: acc[0] ?? "bare",
        pictures: poses.map((pose) => ({ pose, sex, acc, scale: 0.5 })),
      })),
    );
  }
  await browser.close();
}

/**
 * A pose may have a file for each sex; without one for the given sex, the common file is used.
 */
const fileOf = (/** @type {any} */ pack, /** @type {string} */ pose, sex = "m") =>
  pack.poses[pose].files?.[sex] ?? pack.poses[pose].file;
