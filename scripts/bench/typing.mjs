/** Keys pressed in the composer of a long chat, as the page's main thread feels them. */
import { note, quantile, wait } from "./figures.mjs";
import { browser, findLongChat, openClient, rowOf } from "./world.mjs";

/** The most messages that a chat ever draws. */
const ROWS = 240;
const KEYS = 300;
const TEXT = "Ну что, едем завтра? Возьму термос. ";
const BETWEEN_KEYS_MS = 50;

/** Reads upwards until so many messages stand in the page. @param {import("./page.mjs").BenchPage} page */
export const loadRows = (page, wantedRows = ROWS) =>
  page.run(async (wanted) => {
    const feed = document.querySelector(".chat-scroll");
    const count = () => document.querySelectorAll('[id^="msg-"]').length;
    for (let step = 0; step < 600 && count() < wanted; step++) {
      feed.dispatchEvent(new WheelEvent("wheel", { bubbles: true, deltaY: -100 }));
      feed.scrollTo({ top: 0 });
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    return count();
  }, wantedRows);

/**
 * The work of each key in ms, from its event to the painted frame. Only what the thread computed counts: on a busy
 * machine it waits as well.
 * @param {import("./page.mjs").BenchPage} page
 */
async function timeKeys(page) {
  const rows = await loadRows(page);
  if (rows < ROWS) throw new Error(`Only ${rows} messages are in the page`);
  await page.click("textarea");
  await wait(1000);
  await browser.startTracing(undefined, { categories: ["toplevel", "devtools.timeline"] });
  for (let at = 0; at < KEYS; at++) {
    await page.press(TEXT[at % TEXT.length] ?? "");
    await wait(BETWEEN_KEYS_MS);
  }
  /** @type {{traceEvents: Array<{name: string, pid: number, tid: number, ts: number, dur?: number, tdur?: number, args?: any}>}} */
  const { traceEvents } = JSON.parse(String(await browser.stopTracing()));
  const keys = traceEvents
    .filter(({ name, args }) => name === "EventDispatch" && args?.data?.type === "keydown")
    .sort((a, b) => a.ts - b.ts);
  const onThread = traceEvents.filter(({ pid, tid }) => pid === keys[0]?.pid && tid === keys[0].tid);
  const frames = onThread.filter(({ name }) => name === "Commit").sort((a, b) => a.ts - b.ts);
  const tasks = onThread.filter(({ name }) => name.endsWith("::RunTask"));
  return keys.map(({ ts: pressed }) => {
    const shown = frames.find(({ ts }) => ts > pressed)?.ts ?? pressed;
    const work = tasks.filter(({ ts, dur = 0 }) => ts + dur >= pressed && ts <= shown);
    return work.reduce((sum, { tdur = 0 }) => sum + tdur, 0) / 1000;
  });
}

export async function measureTyping() {
  const page = await openClient();
  await page.click(rowOf(findLongChat()));
  await wait(2000);
  const times = await timeKeys(page);
  await page.close();
  const [late, last] = [quantile(times, 0.99), Math.max(...times)].map((time) => `${time.toFixed(1)} ms`);
  note("A key in the composer with 240 rows, 99 of 100 and the longest", `${late}, ${last}`, "8 ms, 16 ms");
}
