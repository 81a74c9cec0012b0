/**
 * Makes the files that the sample people send each other: photos and films painted in Chromium, voices and music
 * computed. `node service/sample/files/make.mjs` writes them anew; it needs "ffmpeg". `list.json` says how long and
 * large they are, and holds their previews.
 */
import { spawnSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { chromium } from "@playwright/test";
import { build, runnerImport } from "vite";
import { findChromium } from "../../../scripts/chromium.mjs";
import { compose, loudness, RATE, sing, talk } from "./sound.mjs";
import { calm, rain, TUNES, waltz } from "./tunes.mjs";

/**
 * Results are written beside this script, whatever folder it is started from.
 */
const HERE = fileURLToPath(new URL(".", import.meta.url));
const PHOTOS = 100;
const PHOTO = { wide: [600, 400], tall: [400, 560] };
const NOTE = { size: 240, fps: 15 };

/**
 * A folder of its own outside the repository for the raw sound handed to ffmpeg; it is removed
 * near the end.
 */
const drafts = mkdtempSync(join(tmpdir(), "ovk-studio-"));
/** @type {Record<string, { width?: number, height?: number, seconds?: number, preview?: string }>} */
const list = {};

/** @param {string} address */
const bytesOf = (address) => Buffer.from(address.slice(address.indexOf(",") + 1), "base64");

/** @param {string[]} words @param {Buffer} [input] */
function ffmpeg(words, input) {
  // Waits until ffmpeg is done, so the next sound may overwrite the same draft file. The input
  // goes to its standard input, which the frame commands read as "-i -".
  const { status, stderr, error } = spawnSync("ffmpeg", ["-v", "error", "-y", ...words], {
    input,
    maxBuffer: 2 ** 28,
  });
  // If ffmpeg could not be started, the status is null and error says why; otherwise its own
  // complaint from stderr is thrown.
  if (status !== 0) throw error ?? new Error(`ffmpeg: ${stderr}`);
}

/** @param {Float32Array} samples */
function soundFile(samples) {
  // Raw samples have no header, so the returned words must tell ffmpeg the format, rate and
  // channel count before "-i". The whole underlying buffer is written, so pass a complete array
  // and not a subarray of a longer one.
  const path = join(drafts, "sound.f32");
  writeFileSync(path, Buffer.from(samples.buffer));
  return ["-f", "f32le", "-ar", String(RATE), "-ac", "1", "-i", path];
}

/** @param {string} name @param {Float32Array} samples @param {string[]} words */
function saveSound(name, samples, words) {
  // Dropping metadata and asking for bitexact output keeps times and build stamps out of the file.
  ffmpeg([...soundFile(samples), ...words, "-map_metadata", "-1", "-fflags", "+bitexact", join(HERE, name)]);
  list[name] = { seconds: Math.round(samples.length / RATE) };
}

/** @param {string} name @param {Buffer[]} frames @param {{ fps: number, quality: number, sound?: Float32Array }} how */
function saveFilm(name, frames, { fps, quality, sound }) {
  // The JPEG frames arrive as one stream and ffmpeg tells them apart itself. Sound, if any, is the
  // second input, and "-shortest" stops at whichever ends first. A bit rate of 0 lets "-crf" alone
  // set the quality. Key frames are at most five seconds apart, which is 60 frames at 12 fps, so
  // that seeking stays quick.
  ffmpeg(
    [
      ...["-f", "image2pipe", "-c:v", "mjpeg", "-framerate", String(fps), "-i", "-"],
      ...(sound ? [...soundFile(sound), "-c:a", "libopus", "-b:a", "20k", "-shortest"] : []),
      ...["-c:v", "libvpx-vp9", "-crf", String(quality), "-b:v", "0", "-g", String(fps * 5)],
      ...["-deadline", "good", "-cpu-used", "1", "-row-mt", "1", "-pix_fmt", "yuv420p", join(HERE, name)],
    ],
    Buffer.concat(frames),
  );
}

/**
 * Vite hands the bundle back in memory, as one result or an array of them; flat()[0] copes with
 * both.
 */
const { output } = /** @type {any} */ (
  [
    await build({
      configFile: false,
      logLevel: "warn",
      build: {
        write: false,
        lib: { entry: join(HERE, "studio/index.ts"), formats: ["iife"], name: "studio", fileName: "studio" },
      },
    }),
  ].flat()[0]
);
const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
// Puts the bundle on window under a known name, since paint looks its functions up there.
// Arguments and results cross into the page as plain data, so pictures travel as base64 addresses.
await page.addScriptTag({ content: `${output[0].code}\nwindow.studio = studio;` });
/** @param {string} name @param {unknown[]} input @returns {Promise<Buffer>} */
const paint = async (name, ...input) =>
  bytesOf(await page.evaluate(([name, input]) => globalThis.studio[name](...input), [name, input]));

/** Leaves only the picture: colour profiles are larger than some of them. @param {Buffer} webp */
function strip(webp) {
  // The first 12 bytes are the file header. Then come chunks: a four-letter name, a four-byte
  // length and a body padded to an even size. A body of 101 bytes thus takes 8 + 101 + 1 = 110.
  for (let at = 12; at < webp.length; ) {
    const length = webp.readUInt32LE(at + 4);
    const end = at + 8 + length + (length % 2);
    if (webp.toString("latin1", at, at + 4) === "VP8 ") {
      const head = Buffer.from("RIFF____WEBP");
      // Fills in the underscores. The size counts "WEBP" and the chunk, but not the 8 bytes before
      // them.
      head.writeUInt32LE(end - at + 4, 4);
      return Buffer.concat([head, webp.subarray(at, end)]);
    }
    at = end;
  }
  // Without a plain lossy chunk the picture is returned as it came.
  return webp;
}

const addressOf = (/** @type {Buffer} */ picture, type = "image/webp") =>
  `data:${type};base64,${picture.toString("base64")}`;
/**
 * The preview is itself a data address, so it can sit inside list.json without a file of its own.
 */
const previewOf = async (/** @type {string} */ address) =>
  addressOf(strip(await paint("shrink", address, 18, 0.5)));

// --- photos

for (let number = 0; number < PHOTOS; number++) {
  // Photos 3, 10, 17 and so on are tall, 14 of the 100.
  const [width, height] = number % 7 === 3 ? PHOTO.tall : PHOTO.wide;
  const name = `photo-${String(number).padStart(2, "0")}.webp`;
  const picture = strip(await paint("photo", number, width, height, "image/webp", 0.66));
  writeFileSync(join(HERE, name), picture);
  list[name] = { width, height, preview: await previewOf(addressOf(picture)) };
}
/**
 * Number 126 lies outside the loop above, so the veranda doesn't share its number with a photo
 * there.
 */
const veranda = await paint("photo", 126, 1440, 960, "image/jpeg", 0.7);
writeFileSync(join(HERE, "veranda.jpg"), veranda);
list["veranda.jpg"] = {
  width: 1440,
  height: 960,
  preview: await previewOf(addressOf(veranda, "image/jpeg")),
};
writeFileSync(join(HERE, "cat.png"), await paint("cutOut"));
// This size is written by hand, so it has to follow any change in what cutOut paints.
list["cat.png"] = { width: 360, height: 360 };

// --- films

/** @param {string} film @param {{ seconds: number, fps: number, width: number, height: number }} size */
async function shoot(film, { seconds, fps, width, height }) {
  const frames = [];
  // Each frame is painted from its time in seconds, not from the one before. The road film alone
  // takes 60 * 12 = 720 of them.
  for (let i = 0; i < seconds * fps; i++) frames.push(await paint("frame", film, i / fps, width, height));
  return frames;
}

// What remains in size is just what shoot needs: seconds, fps, width and height.
for (const { name, quality, sound, ...size } of [
  { name: "road", seconds: 60, fps: 12, width: 320, height: 180, quality: 44, sound: true },
  { name: "waves", seconds: 8, fps: 15, width: 480, height: 270, quality: 42, sound: false },
  { name: "snow", seconds: 6, fps: 12, width: 270, height: 400, quality: 42, sound: false },
]) {
  const frames = await shoot(name, size);
  const music = sound ? compose({ ...calm, seconds: size.seconds, melody: rain, lead: "bell" }) : undefined;
  saveFilm(`${name}.webm`, frames, { fps: size.fps, quality, sound: music });
  // The frame at index fps is the one at exactly one second, so a film must last longer than that
  // to have a still.
  const still = addressOf(frames[size.fps], "image/jpeg");
  writeFileSync(join(HERE, `${name}-poster.webp`), strip(await paint("shrink", still, 480, 0.7)));
  const { width, height, seconds } = size;
  list[`${name}.webm`] = { width, height, seconds, preview: await previewOf(still) };
}

const loop = await shoot("joy", { seconds: 1, fps: 12, width: 200, height: 200 });
// The frames are split in two because a GIF needs them twice: once to choose 32 colours, then
// again to be drawn with those.
ffmpeg(
  [
    ...["-f", "image2pipe", "-c:v", "mjpeg", "-framerate", "12", "-i", "-", "-filter_complex"],
    ...["split[a][b];[a]palettegen=max_colors=32[p];[b][p]paletteuse=dither=none", join(HERE, "joy.gif")],
  ],
  Buffer.concat(loop),
);
list["joy.gif"] = { width: 200, height: 200 };

// --- people

/** @param {string} path @returns {Promise<any>} */
const load = async (path) => (await runnerImport(join(HERE, path))).module;
const { PEOPLE } = await load("../people.ts");
const { drawPortrait } = await load("../drawings.ts");

const SPEAKERS = [
  { login: "sonya", seconds: 9, pitch: 235, size: 1.15 },
  { login: "boris", seconds: 7, pitch: 112, size: 0.94 },
  { login: "timur", seconds: 12, pitch: 128, size: 0.97 },
  { login: "mama", seconds: 10, pitch: 205, size: 1.1 },
];
// The rest, pitch and size, goes straight to talk. Seeds run from 4 to 7, so each speaker babbles
// differently.
for (const [seed, { login, seconds, ...throat }] of SPEAKERS.entries()) {
  const sound = talk(seconds, { ...throat, seed: seed + 4 });
  const portrait = drawPortrait(PEOPLE[login].look);
  const frames = [];
  // Levels come from the same samples that are saved, so picture and voice keep step: 9 seconds at
  // 15 fps give 135 frames.
  for (const [i, loud] of loudness(sound, NOTE.fps).entries()) {
    frames.push(await paint("speaker", portrait, i / NOTE.fps, loud, NOTE.size));
  }
  saveFilm(`note-${login}.webm`, frames, { fps: NOTE.fps, quality: 40, sound });
  // sent whole with the message
  const still = strip(await paint("shrink", addressOf(frames[NOTE.fps], "image/jpeg"), NOTE.size, 0.6));
  list[`note-${login}.webm`] = { width: NOTE.size, height: NOTE.size, seconds, preview: addressOf(still) };
}

// --- sounds

const speechWords = ["-c:a", "libopus", "-b:a", "16k", "-application", "voip"];
// The only sung message; its length follows from the notes and the beat instead of being given.
saveSound("voice-sonya.webm", sing(waltz, { beat: 0.4 }), speechWords);
saveSound("voice-mama.webm", talk(11, { pitch: 205, size: 1.1, seed: 21 }), speechWords);
saveSound("voice-boris.webm", talk(5, { pitch: 112, size: 0.94, seed: 22 }), speechWords);
saveSound("voice-timur.webm", talk(18, { pitch: 128, size: 0.97, seed: 23 }), speechWords);
saveSound("voice-katya.webm", talk(75, { pitch: 222, size: 1.14, seed: 24 }), speechWords);

for (const { file, artist, title, ...score } of TUNES) {
  const words = ["-c:a", "libmp3lame", "-q:a", "6", "-metadata", `artist=${artist}`];
  // Doesn't go through saveSound, which strips metadata: here the artist and title have to stay in
  // the file.
  ffmpeg([
    ...[...soundFile(compose(score)), ...words, "-metadata", `title=${title}`],
    ...["-id3v2_version", "3", join(HERE, file)],
  ]);
  list[file] = { seconds: score.seconds };
}

// --- papers

const papers = {
  "estimate.pdf": [
    "Смета на крышу веранды",
    [
      ["Доска 25 × 150", "38 шт.", "11 400 ₽"],
      ["Шифер, чтобы как раньше", "12 листов", "6 840 ₽"],
      ["Гвозди", "3 кг", "690 ₽"],
      ["Дядя Витя", "1 шт.", "уха"],
    ],
  ],
  "concert.pdf": [
    "Программа концерта",
    [
      ["Вступление", "4 мин", "тихо"],
      ["Колыбельная для трамвая", "6 мин", "скрипка"],
      ["Антракт", "15 мин", "чай"],
      ["Под горку", "5 мин", "все вместе"],
    ],
  ],
};
for (const [name, [title, rows]] of Object.entries(papers)) {
  const cells = rows.map((row) => `<tr>${row.map((cell) => `<td>${cell}</td>`).join("")}</tr>`).join("");
  await page.setContent(
    `<style>body{font:15px sans-serif;margin:3rem}td{padding:.6rem 1.5rem .6rem 0;border-bottom:1px solid #ccc}</style><h1>${title}</h1><table>${cells}</table>`,
  );
  writeFileSync(join(HERE, name), await page.pdf({ format: "A5" }));
}

// Only now, because the papers above are still printed through the same page.
await browser.close();
rmSync(drafts, { recursive: true });
writeFileSync(join(HERE, "list.json"), `${JSON.stringify(list, null, 2)}\n`);
/**
 * Adds up what has an entry in the list; posters and papers have none and are not counted.
 */
const total = Object.keys(list).reduce((sum, name) => sum + readFileSync(join(HERE, name)).length, 0);
console.log(`${Object.keys(list).length} files, ${Math.round(total / 1024)} KB`);
