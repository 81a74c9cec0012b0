/** The built client, the service with its 1,000 chats and a browser: made when this module loads. */
import { rmSync } from "node:fs";
import { chromium } from "@playwright/test";
import { build, runnerImport } from "vite";
import { findChromium } from "../chromium.mjs";
import { BenchPage } from "./page.mjs";

const CLIENT_FOLDER = ".local/bench/client";
const SERVICE_FOLDER = ".local/bench/service";
const LAB_FOLDER = ".local/bench/lab";

/** @param {string} file @returns {Promise<any>} */
const load = async (file) => (await runnerImport(new URL(file, import.meta.url).pathname)).module;

console.log("Building the client and filling the service …");
// before the service loads: the runner switches this process to development
await build({ logLevel: "error", build: { outDir: CLIENT_FOLDER, emptyOutDir: true, sourcemap: false } });
rmSync(SERVICE_FOLDER, { recursive: true, force: true });
const { startService } = /** @type {typeof import("../../service/index")} */ (
  await load("../../service/index.ts")
);
const { startWebHost } = /** @type {typeof import("../../service/web-host")} */ (
  await load("../../service/web-host.ts")
);
export const service = await startService({ folder: SERVICE_FOLDER, state: "bench", print: () => {} });
const config = {
  apiOrigins: service.origins,
  contactEmail: "hello@ovk.invalid",
  dataControllerName: { ru: "Алексей Образцов", latin: "Aleksei Obraztsov" },
};
export const client = await startWebHost({ folder: CLIENT_FOLDER, config });
export const startPage = `${client.origin}/`;
export const anna = service.setProfile("anna", {}).id;

/** @type {Map<string, string>} */
const tokens = new Map();
function accessOf(/** @type {string} */ login) {
  const token = tokens.get(login) ?? service.signIn(login).access;
  tokens.set(login, token);
  return token;
}

/** Other data, and nobody is signed in any more. @param {"sample"} state */
export async function refill(state) {
  await service.reset(state);
  tokens.clear();
}

/** Asks the service as one of its people. @param {string} login @param {string} path @param {object} [body] @param {string} [method] */
export async function ask(login, path, body, method = body ? "POST" : "GET") {
  const reply = await fetch(`${service.origins[3]}/api${path}`, {
    method,
    headers: { Authorization: `Bearer ${accessOf(login)}`, "Content-Type": "application/json" },
    body: body && JSON.stringify(body),
  });
  if (!reply.ok) throw new Error(`${path}: ${reply.status} ${await reply.text()}`);
  return reply.json();
}

/** The newest chats, in the list's order. @param {number} count @returns {Promise<any[]>} */
export const newestChats = async (count) =>
  (await ask("anna", "/chats/"))
    .filter((/** @type {any} */ { kind }) => kind === "direct" || kind === "group")
    .slice(0, count);
/** The one of 10,000 messages: everybody else's end with the fourth. @returns {any} */
export const findLongChat = () =>
  service.service.store
    .collection("chats")
    .all()
    .find(({ id }) => service.service.store.collection(`messages/${id}`).all().length > 1000);
/** All that was written there, oldest first. @param {{id: string}} chat @returns {any[]} */
export const messagesIn = (chat) => service.service.store.collection(`messages/${chat.id}`).all();
export const otherIn = (/** @type {any} */ chat) =>
  chat.participants.find((/** @type {any} */ { id }) => id !== anna);

/** Selectors of a chat in the list and of a message. */
export const rowOf = (/** @type {{id: string}} */ chat) => `#chat-row-${chat.id}`;
export const messageOf = (/** @type {{id: string}} */ message) => `[id="msg-${message.id}"]`;

export const browser = await chromium.launch({
  executablePath: findChromium(),
  // Playwright switches off the throttling of hidden pages, which is what people have
  ignoreDefaultArgs: [
    "--disable-background-timer-throttling",
    "--disable-backgrounding-occluded-windows",
    "--disable-renderer-backgrounding",
  ],
});
const tools = await browser.newBrowserCDPSession();

/**
 * A browser that nobody has used, signed in when a login is given.
 * @param {string | undefined} login @param {Array<() => void>} scripts
 */
export const openBrowser = (login, ...scripts) => openAt(client.origin, login, scripts);

/** @param {string} origin @param {string | undefined} login @param {Array<() => void>} scripts */
async function openAt(origin, login, scripts) {
  const session = login && service.signIn(login, { device_id: "bench", device_name: "bench" });
  // a page of the same origin that isn't the client, to fill its storage before the client starts
  const page = await BenchPage.open(tools, `${origin}/delete-account`, scripts);
  await page.run((entries) => void Object.assign(localStorage, entries), {
    "velk:lang": "ru",
    "velk:onboarded": "1",
    "velk:device-id": "bench",
    ...(session && { access_token: session.access, refresh_token: session.refresh }),
  });
  return page;
}

/**
 * The client with its list, for Anna; what loads after the list has come too.
 * @param {Array<() => void>} scripts
 */
export async function openClient(...scripts) {
  const page = await openBrowser("anna", ...scripts);
  const [newest] = await newestChats(1);
  await page.timeLoad(startPage, rowOf(newest));
  await new Promise((resolve) => setTimeout(resolve, 3000));
  return page;
}

/**
 * What the page's main thread does while something happens: its longest task and how many took over 16 ms, in all and
 * without the time that it only waited for a processor.
 * @param {BenchPage} page @param {() => Promise<unknown>} act
 */
export async function watchTasks(page, act) {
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
    over: tasks.filter(({ dur }) => dur > 16_000).length,
    computingOver: tasks.filter(({ tdur }) => tdur > 16_000).length,
  };
}

/**
 * People with the client's calls but without its screens: on this one machine more clients would only measure each
 * other. Gives a page for each login, and the undo.
 * @param {string[]} logins @param {Array<() => void>} scripts
 */
export async function openPhones(logins, ...scripts) {
  const { buildLab } = /** @type {typeof import("../../e2e/lab/build")} */ (
    await load("../../e2e/lab/build.ts")
  );
  await buildLab(LAB_FOLDER);
  const host = await startWebHost({ folder: LAB_FOLDER, config });
  const open = async (/** @type {string} */ login) => {
    const page = await openAt(host.origin, login, scripts);
    await page.go(host.origin);
    await page.run(async () => {
      while (!window.lib) await new Promise((resolve) => setTimeout(resolve, 20));
      window.phone = (await window.lib.loadCalling()).takeCalls([]);
    });
    await page.click("body"); // a page that nobody has touched makes no sound
    return page;
  };
  const pages = await Promise.all(logins.map(open));
  const close = async () => {
    await Promise.all(pages.map((page) => page.close()));
    await host.close();
  };
  return { pages, close };
}

export async function closeWorld() {
  await browser.close();
  await Promise.all([client.close(), service.close()]);
}
