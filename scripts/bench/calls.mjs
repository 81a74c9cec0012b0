/** How soon people hear each other, and what a call costs while it lasts. */
import { ms, note, noteTimes, wait } from "./figures.mjs";
import { ask, openBrowser, openPhones, refill, rowOf, startPage, watchTasks } from "./world.mjs";

const ROUNDS = 5;
const TALK_SECONDS = 20;
/**
 * At first a connection tests how much it can carry, and scripts that run for the first time are slow: neither is
 * measured.
 */
const WARM_UP_MS = 10_000;

/** Gives the page a microphone of its own that hums, and keeps its connections where the bench can ask them. */
function prepareCalls() {
  window.loudness = 0.5;
  navigator.mediaDevices.getUserMedia = async () => {
    const context = new AudioContext();
    const gain = new GainNode(context, { gain: window.loudness });
    const microphone = context.createMediaStreamDestination();
    const voice = new OscillatorNode(context, { frequency: 220 });
    voice.connect(gain).connect(microphone);
    voice.start();
    await context.resume();
    return microphone.stream;
  };
  window.connections = [];
  window.RTCPeerConnection = class extends RTCPeerConnection {
    constructor(options) {
      super(options);
      window.connections.push(this);
    }
  };
}

/** The time, the same for all pages, at which the newest connection has brought sound. */
async function whenHeard() {
  for (;;) {
    const stats = await window.connections.at(-1)?.getStats();
    const isHeard = [...(stats?.values() ?? [])].some(
      ({ type, kind, packetsReceived }) => type === "inbound-rtp" && kind === "audio" && packetsReceived > 0,
    );
    if (isHeard) return performance.timeOrigin + performance.now();
    await new Promise((resolve) => setTimeout(resolve, 2));
  }
}

/** Resolves when the page hears so many others. */
async function whenAllConnected(/** @type {number} */ count) {
  const isConnected = (/** @type {RTCPeerConnection} */ { connectionState }) =>
    connectionState === "connected";
  while (window.connections.filter(isConnected).length < count)
    await new Promise((resolve) => setTimeout(resolve, 100));
}

const key = (/** @type {string} */ label) => `[role=dialog] button[aria-label="${label}"]`;

/** @param {import("./page.mjs").BenchPage} page @param {string} selector */
async function press(page, selector) {
  await page.run((wanted) => window.probe.whenSeen(wanted), selector);
  await page.click(selector);
}

/** @param {string} login @param {{id: string}} chat */
async function openChat(login, chat) {
  const page = await openBrowser(login, prepareCalls);
  await page.run(() => localStorage.setItem("velk:email-prompt-shown", "1")); // it would lie over the chat
  await page.timeLoad(startPage, rowOf(chat));
  await wait(3000);
  await page.click(rowOf(chat));
  return page;
}

/** Percent of a core. @param {import("./page.mjs").BenchPage} page */
async function shareOfScript(page) {
  const { ScriptDuration: before = 0 } = await page.readMetrics();
  await wait(TALK_SECONDS * 1000);
  const { ScriptDuration: after = 0 } = await page.readMetrics();
  return (100 * (after - before)) / TALK_SECONDS;
}

export async function measureCalls() {
  await refill("sample");
  /** @type {any[]} */
  const chats = await ask("anna", "/chats/");
  const { id: borisId } = await ask("boris", "/profiles/current/");
  const withBoris = chats.find(
    ({ kind, participants }) =>
      kind === "direct" && participants.some((/** @type {any} */ { id }) => id === borisId),
  );
  const [anna, boris] = await Promise.all(["anna", "boris"].map((login) => openChat(login, withBoris)));
  const times = [];
  for (let round = 0; round < ROUNDS; round++) {
    await press(anna, 'button[aria-label="Позвонить"]');
    await press(boris, key("Принять"));
    const heard = await Promise.all([anna, boris].map((page) => page.run(whenHeard)));
    const pressedAt = await boris.run(() => performance.timeOrigin + window.probe.clickedAt);
    times.push(Math.max(...heard) - pressedAt);
    if (round === ROUNDS - 1) break;
    await press(anna, key("Завершить"));
    await wait(1000);
  }
  noteTimes("From taking a call to the first sound at both ends", times, "500 ms");

  await wait(3000);
  const share = await shareOfScript(anna);
  note("A call of two, our script's share of a core", `${share.toFixed(1)} %`, "5 %");
  await Promise.all([anna, boris].map((page) => page.close()));
  await measureStage(chats);
}

/** @param {any[]} chats */
async function measureStage(chats) {
  const group = chats.find(({ participants, is_group: isGroup }) => isGroup && participants.length === 6);
  const own = await ask("anna", "/profiles/current/");
  const others = group.participants.flatMap((/** @type {any} */ { id }) => (id === own.id ? [] : [id]));
  const phones = await openPhones(others, prepareCalls);
  const page = await openChat("anna", group);
  const [speaker, ...listeners] = phones.pages;
  for (const silent of [page, ...listeners]) {
    await silent.run(() => {
      window.loudness = 0;
    });
  }
  await press(page, 'button[aria-label="Позвонить"]');
  for (const phone of [speaker, ...listeners]) {
    await phone.run(async () => {
      while (window.phone.phase() !== "ringing") await new Promise((resolve) => setTimeout(resolve, 50));
      window.phone.press("accept", "");
    });
  }
  await page.run(whenAllConnected, others.length);
  await wait(WARM_UP_MS);
  // half a minute after a page was opened the browser collects its garbage, with or without a call: two long tasks
  await page.send("HeapProfiler.collectGarbage");
  await wait(1000);
  const tasks = await watchTasks(page, () => wait(TALK_SECONDS * 1000));
  // the thread's own time: the page also waits for a processor, which is busy with the voices of five more people
  const measured = `${ms(tasks.computing)} computing, ${tasks.computingOver} over 16 ms`;
  note("A call of six, longest task", `${measured} (${ms(tasks.longest)} with waiting)`, "16 ms");
  await page.close();
  await phones.close();
}
