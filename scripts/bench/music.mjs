/** Playlists: opening a long one, and what a playing track costs. */
import { note, noteTimes, wait } from "./figures.mjs";
import { countDrawn } from "./page.mjs";
import { client, openClient } from "./world.mjs";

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
    if (round < OPENINGS) await page.click("header button");
    await wait(700);
  }
  noteTimes("A playlist of 300 tracks seen before, until it can be read", times.slice(1), "40 ms");

  await page.run((row) => window.probe.whenThere(row), `${TRACK}:nth-child(300)`);
  await page.click(`${TRACK} button`);
  await wait(3000);
  await page.run(() => window.drawn.rows.clear());
  await wait(PLAYED_SECONDS * 1000);
  const rows = await page.run(() => [...window.drawn.rows].filter((row) => row.startsWith("tracks")).length);
  await page.close();
  note(`Rows of a playlist drawn while one of them plays for ${PLAYED_SECONDS} s`, `${rows}`, "1");
}
