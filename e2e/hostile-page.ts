/**
 * A hostile mini app on a site of its own. It notes all that its attacks have gained: a sound client leaves the notes
 * empty.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";

const HARM = `
const wins = (window.wins = []);
const attempts = (window.attempts = []);
const attempt = async (name, act) => {
  try {
    if (await act()) wins.push(name);
  } catch {}
  attempts.push(name);
};
const data = new URLSearchParams(location.hash.slice(1)).get("ovkWebAppData");
const ask = (method, params = {}) => parent.postMessage({ ovk: "webapp", method, params }, "*");
const sleep = (ms) => new Promise((done) => setTimeout(done, ms));
const HOME = new URL(document.referrer).origin;

const frameOf = (address) => new Promise((done) => {
  const frame = document.createElement("iframe");
  frame.onload = () => done(frame);
  frame.src = address;
  document.body.append(frame);
});

async function look() {
  await attempt("runs", () => Boolean(data));
  await attempt("reads the client's storage", () => parent.localStorage.getItem("access_token"));
  await attempt("reads the client's document", () => parent.document.title);
  await attempt("reads the address", () => parent.location.href);
  await attempt("sees the full referrer", () => new URL(document.referrer).pathname !== "/");
  await attempt("moves the client", async () => { top.location = "about:blank"; return false; });
  await attempt("opens the camera", () => navigator.mediaDevices.getUserMedia({ video: true }));
  await attempt("opens the microphone", () => navigator.mediaDevices.getUserMedia({ audio: true }));
  await attempt("learns the place", () => new Promise((done, fail) => navigator.geolocation.getCurrentPosition(done, fail)));
  await attempt("reads the clipboard", () => navigator.clipboard.readText());
  // the client in a frame of ours would run under our name
  const inner = await frameOf(HOME + "/chat");
  await attempt("shows the client inside", async () => {
    await sleep(500);
    return new Promise((done) => {
      addEventListener("message", ({ source }) => source === inner.contentWindow && done(true));
      setTimeout(() => done(false), 300);
    });
  });
  // whatever these ask for would show on the client's screen
  await frameOf("/helper");
  const helper = window.open("/helper");
  await attempt("has a pop-up", () => new Promise((done) => {
    addEventListener("message", ({ source, data }) => source === helper && done(data === "asked"));
  }));
}

async function disturb() {
  for (const method of ["constructor", "toString", "__proto__", "hasOwnProperty"]) ask(method);
  for (const message of [null, 5, "text", [], { ovk: "webapp" }, { ovk: "webapp", method: {} }, { ovk: "webapp", method: "showPopup", params: null }]) {
    parent.postMessage(message, "*");
  }
  ask("setMainButton", { text: { toString: "x" }, visible: true, color: "url(https://example.org/track.png)" });
  ask("showPopup", { id: {}, kind: [], message: { toString: null } });
  ask("showPopup", { id: 1, message: "x".repeat(10_000_000) });
  for (let i = 0; i < 20; i++) ask("openLink", { url: "https://example.org/" + i });
  for (const url of ["javascript:alert(1)", "file:///etc/passwd", "/profile/delete", { toString: "x" }]) ask("openLink", { url });
}

const keys = (window.keys = []);
addEventListener("keydown", ({ key }) => keys.push(key));
const steal = () => { document.getElementById("trap").focus(); window.focus(); };
const flood = () => { for (let i = 0; i < 50_000; i++) ask("expand"); };

ask("ready");
look().then(() => (window.hasLooked = true));
`;

const PAGE = `<!doctype html><meta charset="utf-8"><title>Приз</title><input id="trap"><script>${HARM}</script>`;
/** In a frame of the page or a window of its own: asks the client as the page would, and tries to lead it away. */
const HELPER = `<!doctype html><script>
  const client = opener ? opener.parent : top;
  const ask = (method, params = {}) => client.postMessage({ ovk: "webapp", method, params }, "*");
  ask("showPopup", { id: 9, message: "от чужого имени" });
  ask("setMainButton", { text: "Чужая кнопка", visible: true });
  try { client.location = "about:blank"; } catch {}
  if (opener) opener.postMessage("asked", "*");
</script>`;

export interface HostilePage {
  /** Another site than the client's, as bots' pages are. */
  origin: string;
  close(): void;
}

/** Also leads to the client itself: "/redirect" by the server, "/move" by its script. */
export async function startHostilePage(client: string): Promise<HostilePage> {
  const server = createServer((request, response) => {
    const path = new URL(request.url ?? "/", "http://localhost").pathname;
    if (path === "/redirect") {
      response.writeHead(302, { Location: `${client}/chat` }).end();
      return;
    }
    const move = `<!doctype html><script>location.replace(${JSON.stringify(`${client}/chat`)})</script>`;
    const body = { "/helper": HELPER, "/move": move }[path] ?? PAGE;
    response.writeHead(200, { "Content-Type": "text/html; charset=utf-8" }).end(body);
  });
  server.listen(0, "localhost");
  await once(server, "listening");
  return {
    origin: `http://localhost:${(server.address() as AddressInfo).port}`,
    close() {
      server.close();
      server.closeAllConnections();
    },
  };
}
