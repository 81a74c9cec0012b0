/**
 * Makes the sample stickers that aren't vector animations, in service/sample/stickers/files: pictures and short videos of the
 * creatures drawn in service/sample/stickers. Run it when those drawings change.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { chromium } from "@playwright/test";
import { runnerImport } from "vite";
import { findChromium } from "../chromium.mjs";

/**
 * Relative to the working directory, like the player's path in node_modules further down, so the
 * script has to start from the repository root.
 */
const FOLDER = "service/sample/stickers/files";
/**
 * Vite compiles the TypeScript module and runs it in Node. The path is resolved from the script's
 * own place, not from the working directory.
 */
const load = async (/** @type {string} */ path) =>
  (await runnerImport(new URL(`../../service/sample/stickers/${path}.ts`, import.meta.url).pathname)).module;
const { figures, signs } = /** @type {typeof import("../../service/sample/stickers/index")} */ (
  await load("index")
);
const { lottieOf, svgOf } = /** @type {typeof import("../../service/sample/stickers/lottie")} */ (
  await load("lottie")
);

const figure = (/** @type {string} */ name) => {
  const found = figures.find((entry) => entry.name === name);
  // A misspelt or renamed creature stops the run here, with its name in the message.
  if (!found) throw new Error(`Nobody is called "${name}"`);
  return found.drawing;
};

mkdirSync(FOLDER, { recursive: true });
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();

/** See-through where nothing is drawn. @param {string} name @param {string[]} pictures @param {number} side */
async function writePicture(name, pictures, side) {
  // The window is exactly as large as the row of pictures, so the screenshot needs no cropping:
  // three at 256 give 768 × 256.
  await page.setViewportSize({ width: side * pictures.length, height: side });
  // Encoding keeps the quotes and # signs of the SVG from ending the attribute or the address
  // early.
  const images = pictures.map((svg) => `<img src="data:image/svg+xml,${encodeURIComponent(svg)}">`).join("");
  await page.setContent(
    `<style>body{margin:0;display:flex}img{width:${side}px;height:${side}px}</style>${images}`,
  );
  writeFileSync(`${FOLDER}/${name}.png`, await page.screenshot({ omitBackground: true }));
}

/** @param {string} name @param {import("../../service/sample/stickers/lottie").Drawing} drawing @param {string} type @param {string} ground */
async function writeVideo(name, drawing, type, ground) {
  await page.setContent("<body></body>");
  await page.addScriptTag({ path: "node_modules/lottie-web/build/player/lottie_light_canvas.js" });
  // The function runs in the browser and sees nothing of this module. The drawing goes in as JSON
  // text, and the video and poster come back as data URLs, since a Blob can't cross.
  const [video, poster] = await page.evaluate(
    async ({ animation, type, ground, seconds }) => {
      const [box, canvas] = ["div", "canvas"].map((tag) =>
        document.body.appendChild(document.createElement(tag)),
      );
      Object.assign(box.style, { width: "256px", height: "256px" });
      Object.assign(canvas, { width: 256, height: 256 });
      const paper = canvas.getContext("2d");
      const { lottie } = /** @type {any} */ (window);
      const player = lottie.loadAnimation({
        container: box,
        renderer: "canvas",
        autoplay: false,
        animationData: JSON.parse(animation),
      });
      const drawAt = (/** @type {number} */ second) => {
        // With true the player counts in frames, here 60 to the second: second 0.5 is frame 30.
        player.goToAndStop((second % seconds) * 60, true);
        // Without a ground nothing covers the frame before, so it has to be wiped or the movements
        // would pile up.
        paper.clearRect(0, 0, 256, 256);
        paper.fillStyle = ground;
        if (ground) paper.fillRect(0, 0, 256, 256);
        paper.drawImage(box.querySelector("canvas"), 0, 0, 256, 256);
      };
      drawAt(0);
      const still = canvas.toDataURL("image/jpeg", 0.85);
      const recorder = new MediaRecorder(canvas.captureStream(30), {
        mimeType: type,
        videoBitsPerSecond: 260_000,
      });
      /** @type {Blob[]} */
      const pieces = [];
      recorder.ondataavailable = ({ data }) => pieces.push(data);
      // Listens before stop() is called. The recorder hands over its last piece before it reports
      // the stop, so pieces is complete once this resolves.
      const ended = new Promise((resolve) => {
        recorder.onstop = resolve;
      });
      recorder.start();
      const begin = performance.now();
      // Recording happens in real time, and the clock chooses the frame: a slow machine skips
      // frames, but the movement keeps its speed.
      for (let second = 0; second < seconds; second = (performance.now() - begin) / 1000) {
        drawAt(second);
        await new Promise(requestAnimationFrame);
      }
      recorder.stop();
      await ended;
      const reader = new FileReader();
      reader.readAsDataURL(new Blob(pieces));
      await new Promise((resolve) => {
        reader.onload = resolve;
      });
      return [String(reader.result), still];
    },
    { animation: JSON.stringify(lottieOf(drawing)), type, ground, seconds: drawing.seconds },
  );
  // Drops the data URL's head up to the first comma and decodes the rest as base64.
  const write = (/** @type {string} */ file, /** @type {string} */ address) =>
    writeFileSync(`${FOLDER}/${file}`, Buffer.from(address.slice(address.indexOf(",") + 1), "base64"));
  write(`${name}.${type.includes("mp4") ? "mp4" : "webm"}`, video);
  // JPEG has no transparency, so a poster is kept only for a video with a ground.
  if (ground) write(`${name}.jpg`, poster);
}

// All pictures and videos share one page, so each must be finished before the next begins.
await writePicture("hello", [svgOf(figure("bunny-привет"), 0.5)], 512);
await writePicture(
  "friends",
  ["cat-привет", "frog-ура", "bear-ок"].map((name) => svgOf(figure(name), 0.5)),
  256,
);
for (const name of /** @type {const} */ (["heart", "flame", "clover", "stroke"])) {
  await writePicture(name, [svgOf(signs[name])], 128);
}
// An empty ground leaves the canvas see-through and gives dance.webm alone; the next call gives
// party.mp4 and party.jpg.
await writeVideo("dance", figure("axolotl-музыка"), "video/webm;codecs=vp9", "");
await writeVideo("party", figure("frog-ура"), "video/mp4;codecs=avc1", "#cdeffd");
await browser.close();
