/**
 * `npm run bench`: how the built client feels with 1,000 chats, one of them with 10,000 messages. Prints one table,
 * each measured value beside its limit. A measurement, no test: nothing fails by the clock.
 * "npm run bench -- start hidden" measures only these.
 */
import { rmSync } from "node:fs";
import { availableParallelism, loadavg } from "node:os";
import { chromium } from "@playwright/test";
import { build, runnerImport } from "vite";
import { BenchPage, countDrawnRows } from "./bench-page.mjs";
import { readShare, showCrowd, timeOpenings, timeSearch } from "./bench-stickers.mjs";
import { timeKeys } from "./bench-typing.mjs";
import { findChromium } from "./chromium.mjs";

const CLIENT_FOLDER = ".local/bench/client";
const SERVICE_FOLDER = ".local/bench/service";
const LOADS = 7;
const ROUNDS = 3;
const SWITCHES = 100;
const EVENTS = 200;
const HIDDEN_SECONDS = 65; // the list is read anew once a minute

const only = process.argv.slice(2);

const wait = (/** @type {number} */ ms) => new Promise((resolve) => setTimeout(resolve, ms));
/** The value that this share of the others doesn't exceed. */
const quantile = (/** @type {number[]} */ values, /** @type {number} */ share) =>
  [...values].sort((a, b) => a - b)[Math.ceil(values.length * share) - 1] ?? Number.NaN;
const median = (/** @type {number[]} */ values) => quantile(values, 0.5);
const ms = (/** @type {number} */ value) => `${Math.round(value)} ms`;
const kB = (/** @type {number} */ bytes) => `${Math.round(bytes / 1000)} kB`;

/** @param {string} file @returns {Promise<any>} */
const load = async (file) => (await runnerImport(new URL(file, import.meta.url).pathname)).module;

console.log("Building the client and filling the service …");
// first: the runner switches this process to development
await build({ logLevel: "error", build: { outDir: CLIENT_FOLDER, emptyOutDir: true, sourcemap: false } });
rmSync(SERVICE_FOLDER, { recursive: true, force: true });
const { startService } = /** @type {typeof import("../service/index")} */ (await load("../service/index.ts"));
const { startWebHost } = /** @type {typeof import("../service/web-host")} */ (
  await load("../service/web-host.ts")
);
const service = await startService({ folder: SERVICE_FOLDER, state: "bench", print: () => {} });
const client = await startWebHost({
  folder: CLIENT_FOLDER,
  config: {
    apiOrigins: service.origins,
    contactEmail: "hello@ovk.invalid",
    dataControllerName: { ru: "Алексей Образцов", latin: "Aleksei Obraztsov" },
  },
});
const startPage = `${client.origin}/`;
const anna = service.setProfile("anna", {}).id;

/** Asks the service as one of its people. */
async function ask(/** @type {string} */ login, /** @type {string} */ path, /** @type {object} */ body) {
  const reply = await fetch(`${service.origins[3]}/api${path}`, {
    method: body ? "POST" : "GET",
    headers: { Authorization: `Bearer ${accessOf(login)}`, "Content-Type": "application/json" },
    body: body && JSON.stringify(body),
  });
  if (!reply.ok) throw new Error(`${path}: ${reply.status} ${await reply.text()}`);
  return reply.json();
}

/** @type {Map<string, string>} */
const tokens = new Map();
function accessOf(/** @type {string} */ login) {
  const token = tokens.get(login) ?? service.signIn(login).access;
  tokens.set(login, token);
  return token;
}

/** The newest chats, in the list's order. @returns {Promise<any[]>} */
const newestChats = async (/** @type {number} */ count) =>
  (await ask("anna", "/chats/"))
    .filter((/** @type {any} */ { kind }) => kind === "direct" || kind === "group")
    .slice(0, count);
const rowOf = (/** @type {{id: string}} */ chat) => `#chat-row-${chat.id}`;

const browser = await chromium.launch({
  executablePath: findChromium(),
  // a hidden page must be throttled as at home
  ignoreDefaultArgs: [
    "--disable-background-timer-throttling",
    "--disable-backgrounding-occluded-windows",
    "--disable-renderer-backgrounding",
  ],
});
const tools = await browser.newBrowserCDPSession();

/** A browser that nobody has used, signed in when a login is given. */
async function openBrowser(
  /** @type {string | undefined} */ login,
  /** @type {Array<() => void>} */ ...scripts
) {
  const session = login && service.signIn(login, { device_id: "bench", device_name: "bench" });
  // any page of the client's host that isn't the client
  const page = await BenchPage.open(tools, `${client.origin}/delete-account`, scripts);
  await page.run((entries) => void Object.assign(localStorage, entries), {
    "velk:lang": "ru",
    "velk:onboarded": "1",
    "velk:device-id": "bench",
    ...(session && { access_token: session.access, refresh_token: session.refresh }),
  });
  return page;
}

/** The longest task of the page's main thread while something happens, and how many are over 50 ms. */
async function watchTasks(/** @type {BenchPage} */ page, /** @type {() => Promise<unknown>} */ act) {
  await browser.startTracing(undefined, { categories: ["toplevel", "blink.user_timing"] });
  await page.run(() => performance.mark("bench"));
  await act();
  /** @type {{traceEvents: Array<{name: string, pid: number, tid: number, dur: number, tdur: number}>}} */
  const { traceEvents } = JSON.parse(String(await browser.stopTracing()));
  const mark = traceEvents.find(({ name }) => name === "bench");
  const tasks = traceEvents.filter(
    ({ name, pid, tid }) => name.endsWith("::RunTask") && pid === mark?.pid && tid === mark.tid,
  );
  const [longest] = tasks.sort((a, b) => b.dur - a.dur);
  return {
    longest: (longest?.dur ?? Number.NaN) / 1000,
    computing: Math.max(...tasks.map(({ tdur }) => tdur ?? 0)) / 1000,
    over: tasks.filter(({ dur }) => dur > 50_000).length,
  };
}

/** @type {Array<[what: string, measured: string, limit: string]>} */
const table = [];

/** Opens the same address in one unused browser after another. */
async function timeFirstLoads(/** @type {string | undefined} */ login, /** @type {string} */ selector) {
  const loads = [];
  for (let round = 0; round < LOADS; round++) {
    const page = await openBrowser(login);
    loads.push(await page.timeLoad(startPage, selector));
    await page.close();
  }
  return {
    at: median(loads.map(({ at }) => at)),
    bytes: median(loads.map(({ scriptBytes }) => scriptBytes)),
  };
}

async function measureStart() {
  const signIn = await timeFirstLoads(undefined, "#auth-login");
  const [newest] = await newestChats(1);
  const first = await timeFirstLoads("anna", rowOf(newest));
  table.push(["Page load to the sign-in page", ms(signIn.at), ""]);
  table.push(["Scripts until the sign-in page, gzip", kB(signIn.bytes), "200 kB"]);
  table.push(["Scripts until the chat list can be read, gzip", kB(first.bytes), "200 kB"]);
  table.push(["First start to a readable chat list", ms(first.at), ""]);

  const page = await openBrowser("anna");
  await page.timeLoad(startPage, rowOf(newest));
  await wait(5000); // the list goes into the cache when the page has time
  for (const host of service.origins.keys()) service.host(host, { delayMs: 20_000 });
  const times = [];
  for (let round = 0; round < LOADS; round++) times.push((await page.timeLoad(startPage, rowOf(newest))).at);
  for (const host of service.origins.keys()) service.host(host, { delayMs: 0 });
  await page.close();
  table.push(["Warm start to a readable chat list, before the network", ms(median(times)), "1000 ms"]);
}

/** @param {string} what @param {Array<Awaited<ReturnType<typeof watchTasks>>>} rounds */
function addTasks(what, rounds) {
  const longest = median(rounds.map((round) => round.longest));
  const computing = median(rounds.map((round) => round.computing));
  const over = median(rounds.map((round) => round.over));
  table.push([what, `${ms(longest)} (${ms(computing)} computing), ${over} over 50 ms`, "16 ms"]);
}

async function measureTasks() {
  const page = await openBrowser("anna");
  const chats = await newestChats(20);
  await page.timeLoad(startPage, rowOf(chats[0]));
  await wait(3000);

  const scrolls = [];
  for (let round = 0; round < ROUNDS; round++) {
    const step = round % 2 ? -200 : 200;
    const scroll = async () => {
      for (let at = 0; at < 320; at++) {
        await page.scroll(step);
        await wait(16);
      }
    };
    scrolls.push(await watchTasks(page, scroll));
  }
  addTasks("Scrolling through 1,000 chats, longest task", scrolls);

  await page.timeLoad(startPage, rowOf(chats[0]));
  await page.click(rowOf(chats[0]));
  await wait(1000);
  await page.click("textarea");
  const typings = [];
  for (let round = 0; round < ROUNDS; round++) {
    const type = async () => {
      for (const letter of "Ну что, едем? ".repeat(5)) {
        await page.press(letter);
        await wait(40);
      }
    };
    typings.push(await watchTasks(page, type));
  }
  addTasks("Typing with 1,000 chats, longest task", typings);

  const bursts = [];
  for (let round = 0; round < ROUNDS; round++) bursts.push(await watchTasks(page, () => sendBurst(chats)));
  addTasks(`${EVENTS} live events at once, longest task`, bursts);
  await page.close();
}

async function measureTyping() {
  const page = await openBrowser("anna");
  const [newest] = await newestChats(1);
  await page.timeLoad(startPage, rowOf(newest));
  await page.click(rowOf(newest));
  await wait(2000);
  const times = await timeKeys(page, browser);
  await page.close();
  const [late, last] = [quantile(times, 0.99), Math.max(...times)].map((time) => `${time.toFixed(1)} ms`);
  table.push([
    "A key in the composer with 600 rows, 99 of 100 and the longest",
    `${late}, ${last}`,
    "8 ms, 16 ms",
  ]);
}

/** Half of the events are messages, half somebody who begins to type. */
async function sendBurst(/** @type {any[]} */ chats) {
  for (let at = 0; at < EVENTS / 2; at++) {
    const chat = chats[at % chats.length];
    const other = chat.participants.find((/** @type {any} */ { id }) => id !== anna);
    const frame = { type: "activity", chat_id: chat.id, user_id: other.id, username: other.username };
    service.pushFrame("anna", { type: "notification", data: { ...frame, kind: "typing" } });
    await ask(other.id, "/messages/", { chat: chat.id, content: `Новость ${at}` });
  }
  await wait(3000);
}

async function measureDrawnRows() {
  const page = await openBrowser("anna", countDrawnRows);
  const chats = await newestChats(20);
  await page.timeLoad(startPage, rowOf(chats[0]));
  await wait(3000);
  const before = await page.run(() => window.drawnRows);
  await sendBurst(chats);
  const after = await page.run(() => window.drawnRows);
  await page.close();
  table.push([`${EVENTS} live events at once, rows drawn`, `${after - before}`, `${EVENTS}, one each`]);
}

/** What a page holds once everything that can be thrown away is gone. */
async function takeStock(/** @type {BenchPage} */ page) {
  await wait(3000);
  await page.send("HeapProfiler.collectGarbage");
  const metrics = await page.readMetrics();
  return {
    memory: metrics.JSHeapUsedSize,
    listeners: metrics.JSEventListeners,
    timers: await page.run(() => window.probe.timers.size),
  };
}

async function measureSwitches() {
  const page = await openBrowser("anna");
  const chats = await newestChats(10);
  await page.timeLoad(startPage, rowOf(chats[0]));
  for (const chat of chats) {
    const { messages } = await ask("anna", `/messages/sync/?chat=${chat.id}&limit=1`);
    chat.newest = `#msg-${messages.at(-1).id}`;
  }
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

  await switchOften(); // the browser translates what runs often, and keeps that too
  times.length = 0;
  await switchOften();
  const before = await takeStock(page);
  await switchOften();
  const after = await takeStock(page);
  await page.close();

  const growth = (/** @type {number} */ count) => (count > 0 ? `+${count}` : `${count}`);
  const memory = `${growth(Math.round((after.memory - before.memory) / 1000))} kB of ${kB(after.memory)}`;
  table.push(["Switching to a chat seen before, median", ms(median(times)), "100 ms"]);
  table.push(["Switching to a chat seen before, 99th percentile", ms(quantile(times, 0.99)), "200 ms"]);
  table.push([`Memory after ${SWITCHES} switches`, memory, "no growth"]);
  table.push([
    `Listeners after ${SWITCHES} switches`,
    growth(after.listeners - before.listeners),
    "no growth",
  ]);
  table.push([`Timers after ${SWITCHES} switches`, growth(after.timers - before.timers), "no growth"]);
}

async function measureHidden() {
  const page = await openBrowser("anna");
  const [newest] = await newestChats(1);
  await page.timeLoad(startPage, rowOf(newest));
  await page.setFocused(false);
  await page.openTab();
  await wait(5000);
  if ((await page.run(() => document.visibilityState)) !== "hidden") throw new Error("The page isn't hidden");

  const before = await page.readMetrics();
  await wait(HIDDEN_SECONDS * 1000);
  const after = await page.readMetrics();
  const share = ((after.ProcessTime - before.ProcessTime) / HIDDEN_SECONDS) * 100;
  await page.close();
  table.push(["Hidden window, share of a core", `${share.toFixed(2)} %`, "1 %"]);
}

function printTable() {
  const rows = [["", "Measured", "Limit"], ...table];
  const widths = [0, 1, 2].map((column) => Math.max(...rows.map((row) => row[column].length)));
  console.log();
  for (const row of rows) console.log(row.map((cell, column) => cell.padEnd(widths[column] + 2)).join(""));
  const [load] = loadavg();
  console.log(
    `\n${availableParallelism()} cores, load ${load.toFixed(1)}: above the number of cores all times stretch.`,
  );
}

/** Built by itself: the window around a message has costs of its own. */
async function measureText() {
  const built = await build({
    logLevel: "error",
    define: { "process.env.NODE_ENV": '"production"' },
    build: {
      write: false,
      lib: { entry: "scripts/bench-text/main.tsx", formats: ["iife"], name: "bench" },
      rolldownOptions: { output: { codeSplitting: false } },
    },
  });
  const { output } = /** @type {import("vite").Rolldown.RolldownOutput} */ ([built].flat()[0]);
  const page = await browser.newPage();
  await page.goto(`${client.origin}/delete-account`);
  const settings = {
    apiOrigins: service.origins,
    webHost: client.origin,
    contactEmail: "-",
    dataControllerName: {},
  };
  await page.setContent(
    `<script type="application/json" id="velk-config">${JSON.stringify(settings)}</script>`,
  );
  await page.addScriptTag({ content: output[0].code });
  const times = await page.evaluate("bench.timeLongestText()");
  await page.close();
  table.push([
    "longest text, parsed and drawn",
    `${median(/** @type {number[]} */ (times)).toFixed(1)} ms`,
    "8 ms",
  ]);
}

/** Last: it needs other data. */
async function measureStickers() {
  const letters = await timeSearch();
  table.push([
    "A letter among 2,000 stickers with keywords",
    `${Math.max(...letters).toFixed(1)} ms`,
    "5 ms",
  ]);

  await service.reset("sample");
  const [newest] = await newestChats(1);
  const panel = await openBrowser("anna");
  await panel.timeLoad(startPage, rowOf(newest));
  const openings = await timeOpenings(panel, rowOf(newest));
  await panel.close();
  table.push(["Opening the sticker panel again until its stickers stand", ms(median(openings)), "100 ms"]);

  const packs = await ask("anna", "/sticker-packs/my_packs/");
  const figures = packs
    .map((/** @type {any} */ entry) => entry.pack ?? entry)
    .find(({ name }) => name === "Фигуры");
  const crowd = await openBrowser("anna");
  await crowd.timeLoad(`${client.origin}/stp/${figures.id}`, "main [role=img]");
  await showCrowd(crowd);
  const tasks = [];
  for (let round = 0; round < ROUNDS; round++) tasks.push(await watchTasks(crowd, () => wait(3000)));
  addTasks("60 stickers that move, longest task", tasks);
  table.push(["60 stickers that move, share of a core", `${Math.round(await readShare(crowd))} %`, "60 %"]);
  await crowd.close();
}

const measurements = {
  start: measureStart,
  tasks: measureTasks,
  typing: measureTyping,
  rows: measureDrawnRows,
  switches: measureSwitches,
  text: measureText,
  hidden: measureHidden,
  stickers: measureStickers,
};

try {
  for (const [name, measure] of Object.entries(measurements)) {
    if (only.length > 0 && !only.includes(name)) continue;
    console.log(`Measuring: ${name} …`);
    await measure();
  }
  printTable();
} finally {
  await browser.close();
  await Promise.all([client.close(), service.close()]);
}
