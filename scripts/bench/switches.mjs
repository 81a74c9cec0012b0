/** Going to and fro between chats. */
import { growth, kB, note, noteTimes, wait } from "./figures.mjs";
import { ask, messageOf, newestChats, openClient, rowOf } from "./world.mjs";

const CHATS = 20;
const SWITCHES = 100;

/** What a page holds once everything that can be thrown away is gone. @param {import("./page.mjs").BenchPage} page */
async function takeStock(page) {
  await wait(3000);
  // removed elements release their listeners only in the second round
  for (let round = 0; round < 2; round++) {
    await page.send("HeapProfiler.collectGarbage");
    await wait(500);
  }
  const metrics = await page.readMetrics();
  return {
    memory: metrics.JSHeapUsedSize,
    listeners: metrics.JSEventListeners,
    timers: await page.run(() => window.probe.timers.size),
  };
}

export async function measureSwitches() {
  const page = await openClient();
  const chats = await newestChats(CHATS);
  for (const chat of chats) {
    const { messages } = await ask("anna", `/messages/sync/?chat=${chat.id}&limit=1`);
    chat.newest = messageOf(messages.at(-1));
  }
  /** @type {number[]} */
  const times = [];
  const switchTo = async (/** @type {any} */ chat) => {
    const seen = page.run((wanted) => window.probe.whenSeen(wanted), chat.newest);
    await page.click(rowOf(chat));
    times.push((await seen) - (await page.run(() => window.probe.clickedAt)));
    await wait(150);
  };
  const switchOften = async () => {
    for (let at = 0; at < SWITCHES; at++) await switchTo(chats[at % chats.length]);
  };

  await switchOften(); // before measuring: the browser compiles code that runs often, and keeps the result in memory
  times.length = 0;
  await switchOften();
  const before = await takeStock(page);
  await switchOften();
  const after = await takeStock(page);
  await page.close();

  const memory = growth(Math.round((after.memory / before.memory - 1) * 1000) / 10);
  noteTimes("Switching to a chat seen before, median", times, "25 ms");
  noteTimes("Switching to a chat seen before, 99th percentile", times, "50 ms", 0.99);
  note(`Memory after ${SWITCHES} further switches`, `${memory} % of ${kB(before.memory)}`, "+5 %");
  note(
    `Listeners after ${SWITCHES} further switches`,
    growth(after.listeners - before.listeners),
    "no growth",
  );
  note(`Timers after ${SWITCHES} further switches`, growth(after.timers - before.timers), "no growth");
}
