/** Playlists: opening a long one, and what a playing track costs. */
import { note, noteTimes, wait } from "./figures.mjs";
import { countDrawn } from "./page.mjs";
import { ask, client, openBrowser, openClient } from "./world.mjs";

const OPENINGS = 7;
const PLAYED_SECONDS = 10;
const PLAYLIST = "main section button:nth-child(2)";
const TRACK = "main ul li";

export async function measureMusic() {
  const page = await openClient(countDrawn);
  await page.go(`${client.origin}/music`);
  await page.run((row) => window.probe.whenSeen(row), PLAYLIST);
  await wait(3000);

  /** @type {number[]} */
  const times = [];
  for (let round = 0; round <= OPENINGS; round++) {
    const seen = page.run((row) => window.probe.whenSeen(row, "Под горку 6"), TRACK);
    await page.click(PLAYLIST);
    times.push((await seen) - (await page.run(() => window.probe.clickedAt)));
    await wait(1500);
    // The last round doesn't go back, because the playback below needs the playlist open.
    if (round < OPENINGS) await page.click("header button");
    await wait(700);
  }
  noteTimes("A playlist of 300 tracks seen before, until it can be read", times.slice(1), "40 ms");

  // Waits until row 300 is in the document, so that rows still being added aren't taken for
  // redrawing.
  await page.run((row) => window.probe.whenThere(row), `${TRACK}:nth-child(300)`);
  await page.click(`${TRACK} button`);
  await wait(3000);
  // Forgets what was drawn while playback started. As a set keeps a row once, a playing row that
  // is redrawn again and again still counts as 1.
  await page.run(() => window.drawn.rows.clear());
  await wait(PLAYED_SECONDS * 1000);
  const rows = await page.run(() => [...window.drawn.rows].filter((row) => row.startsWith("tracks")).length);
  await page.close();
  note(`Rows of a playlist drawn while one of them plays for ${PLAYED_SECONDS} s`, `${rows}`, "1");
}

/** Lets the bench look at what sounds, and since when. */
function watchSound() {
  window.Audio = class extends Audio {
    constructor() {
      super();
      window.output = this;
      this.addEventListener("loadstart", () => {
        // Infinity stands for "no sound yet", and each new load returns to it. The smaller value
        // then wins: updates at 5200 and 5450 leave 5200.
        window.heardSince = Number.POSITIVE_INFINITY;
      });
      this.addEventListener("timeupdate", () => {
        if (this.currentTime > 0) window.heardSince = Math.min(window.heardSince, performance.now());
      });
    }
  };
}

/** The page believes that it is three minutes later. */
function shiftClock() {
  // The real function is taken out before Date is replaced; otherwise wrong would end up calling
  // itself.
  const { now } = Date;
  const wrong = () => now() + 180_000;
  window.Date = class extends Date {
    /** @param {any[]} parts */
    constructor(...parts) {
      // Only a date made without arguments is shifted, so a given timestamp keeps its meaning.
      super(...(parts.length > 0 ? parts : [wrong()]));
    }
  };
  // The subclass would otherwise inherit the real now. The performance clock is left alone, and
  // readStart relies on it to compare both pages.
  window.Date.now = wrong;
}

const SETTLED_MS = 2000;
const AIR_SECONDS = 60;

export async function measureStation() {
  const { playlists } = await ask("anna", "/playlists/");
  const { station } = await ask("anna", "/radio/", { playlist_id: playlists.at(-1).id });
  const pages = [await openBrowser("anna", watchSound), await openBrowser("boris", watchSound, shiftClock)];
  for (const page of pages) {
    await page.go(`${client.origin}/air/${station.id}`);
    const play = 'main [aria-label="Играть"]';
    await page.run((button) => window.probe.whenSeen(button), play);
    await wait(1000);
    await page.click(play); // no browser plays before a tap
  }
  /** When the track would have begun for this listener, on this machine's clock. */
  const readStart = () => ({
    start: performance.timeOrigin + performance.now() - window.output.currentTime * 1000,
    heard: performance.now() - window.heardSince,
    file: new URL(window.output.src).pathname,
  });
  /** @type {number[]} */
  const gaps = [];
  for (let at = 0; at < AIR_SECONDS * 2; at++) {
    await wait(500);
    // The two readings needn't happen at the same instant. At 100,000 ms with 12 s played the
    // start is 88,000, and 40 ms later with 12.04 s played it is the same.
    const [one, other] = await Promise.all(pages.map((page) => page.run(readStart)));
    // Both must have sounded for over two seconds and play the same file, which leaves out the
    // change of tracks. Before any sound heard is negative infinity and fails the test.
    const isSettled = Math.min(one.heard, other.heard) > SETTLED_MS && one.file === other.file;
    if (isSettled) gaps.push(Math.abs(one.start - other.start));
  }
  for (const page of pages) await page.close();
  // The share of 1 takes the largest gap instead of the median, so a single moment apart decides
  // the figure.
  noteTimes("Two listeners of one station, one with a wrong clock, apart", gaps, "150 ms", 1);
}
