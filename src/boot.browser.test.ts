/*
 * Runs the page's inline scripts against a small splash element and checks when the splash goes
 * and which colours it has. Each test sets storage and stubs, calls boot(), then moves a fake
 * clock and sends the ready event by hand. The state lies in the page itself, in localStorage,
 * window and the body, so it is reset before each test, and the splash is finished after it.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";

interface Animation {
  layers: Array<{ nm: string; shapes: unknown[] }>;
}
/**
 * Fetched while the module loads, before beforeEach puts a stub in the place of fetch.
 */
const animation: Animation = await fetch("/splash.json").then((reply) => reply.json());

const splash = () => document.getElementById("boot-splash");
const opacity = () => splash()?.style.opacity;
let runs = 0;

/** Runs the page's inline scripts anew. */
async function boot(stored: Record<string, string> = {}, isApp = true) {
  for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value);
  vi.stubGlobal("Capacitor", { isNativePlatform: () => isApp });
  runs += 1;
  // The changing query makes a new module address each time; with the same one the import would
  // come from the cache and run nothing. Ground is awaited before boot starts.
  for (const script of ["ground", "boot"]) await import(/* @vite-ignore */ `/src/${script}.ts?run=${runs}`);
}
const ready = () => window.dispatchEvent(new Event("velk:ready"));

beforeEach(() => {
  localStorage.clear();
  Reflect.deleteProperty(window, "velkGround");
  document.body.innerHTML = '<div id="boot-splash"><div id="boot-anim"></div></div>';
  // Only these are faked: promises and imports go on by themselves, so boot() can be awaited while
  // the clock stands still.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  // the player and its animation are still on their way
  vi.stubGlobal(
    "fetch",
    vi.fn(() => new Promise(() => {})),
  );
  vi.spyOn(document.head, "append").mockImplementation(() => {});
});
afterEach(() => {
  // Lets the splash of this run end while its timers are still fake, so that nothing of it fires
  // in the next test.
  ready();
  vi.runAllTimers();
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it("is gone at once in a browser, with nothing fetched", async () => {
  await boot({}, false);
  expect(splash()).toBeNull();
  expect(fetch).not.toHaveBeenCalled();
});

it("lets the logo be seen before a ready client shows", async () => {
  await boot();
  vi.advanceTimersByTime(300);
  ready();
  // 300 ms before ready and 599 after make 899: still visible. The next one makes 900 and starts
  // the fade, and 320 ms later the element is gone.
  vi.advanceTimersByTime(599);
  expect(opacity()).toBe("");
  vi.advanceTimersByTime(1);
  expect(opacity()).toBe("0");
  vi.advanceTimersByTime(320);
  expect(splash()).toBeNull();
});

it("only colours the page when the animation is off", async () => {
  const theme = { base: "dark", colors: { background: "#102030" } };
  await boot({ "velk:boot-anim": "0", "velk-theme-def": JSON.stringify(theme) });
  expect(getComputedStyle(splash()!).backgroundColor).toBe("rgb(16, 32, 48)");
  expect(fetch).not.toHaveBeenCalled();
  // No clock is moved here: without the animation a ready client needn't wait.
  ready();
  expect(opacity()).toBe("0");
  expect(document.documentElement.style.backgroundColor).toBe("");
});

// The stored definition has the id mint-dark, so it colours the page when that theme is chosen,
// and not for mint.
it.each([
  ["mint", ""],
  ["mint-dark", "rgb(16, 32, 48)"],
])("begins in the colours of the chosen theme only: %s", async (chosen, background) => {
  const theme = { id: "mint-dark", base: "dark", colors: { background: "#102030" } };
  await boot({ "velk-theme": chosen, "velk-theme-def": JSON.stringify(theme) }, false);
  expect(document.documentElement.style.backgroundColor).toBe(background);
});

it("doesn't stay for a client that never comes", async () => {
  await boot();
  // The limit is 10000 ms from the start, with no ready event sent.
  vi.advanceTimersByTime(9999);
  expect(opacity()).toBe("");
  vi.advanceTimersByTime(1);
  expect(opacity()).toBe("0");
});

it("paints the logo for a dark theme and taps along", async () => {
  const impact = vi.fn(async () => {});
  const listeners: Record<string, (event: { currentTime: number }) => void> = {};
  const loadAnimation = vi.fn((_options: { animationData: Animation }) => ({
    addEventListener: (type: string, listener: () => void) => {
      listeners[type] = listener;
    },
    destroy: () => {},
  }));
  vi.stubGlobal("lottie", { loadAnimation });
  vi.stubGlobal("fetch", async () => Response.json(animation));
  // Nothing is really loaded: appending the script reports it as loaded at once, with the stubbed
  // player already in place.
  vi.mocked(document.head.append).mockImplementation((script) => {
    (script as HTMLScriptElement).onload?.(new Event("load"));
  });
  await boot({ "velk-theme-def": '{"base":"dark","colors":{"primary":"#FF0000"}}' });
  // Replaces boot's stub only now, so the plugin has to be looked up later than the start.
  Object.assign(globalThis, { Capacitor: { Plugins: { Haptics: { impact } } } });
  await vi.waitFor(() => expect(loadAnimation).toHaveBeenCalled());

  const { layers } = loadAnimation.mock.calls[0]![0].animationData;
  // Takes the first fill of each layer. Channels run from 0 to 1, so the primary #FF0000 is
  // expected as 1,0,0 on the dot, and the letters are white on a dark base.
  const fills = layers.map(({ nm, shapes }) => [
    nm,
    JSON.stringify(shapes).match(/"ty":"fl","c":(.*?}),/)?.[1],
  ]);
  const white = '{"a":0,"k":[1,1,1,1]}';
  expect(fills).toEqual([
    ["dot", '{"a":0,"k":[1,0,0,1]}'],
    ["letter O", white],
    ["letter V", white],
    ["letter K", white],
  ]);

  // Frame times may be fractions. Three frames give only two taps, the stronger first.
  listeners.enterFrame!({ currentTime: 14.2 });
  listeners.enterFrame!({ currentTime: 25 });
  listeners.enterFrame!({ currentTime: 26 });
  expect(impact.mock.calls).toEqual([[{ style: "MEDIUM" }], [{ style: "LIGHT" }]]);
  // Once the animation has reported its end, ready starts the fade without a further wait.
  listeners.complete!({ currentTime: 300 });
  ready();
  expect(opacity()).toBe("0");
});
