/*
 * Starts the whole shell on a test host and drives it from outside, through window events, tray
 * presses, shortcuts, page reads and messages sent in the client's name. start() writes the
 * client's page before it calls startShell, and the tests then compare what the host and its
 * windows recorded. Each started shell adds error handlers to the test process itself, so they are
 * taken off after every test.
 */
import type { EventEmitter } from "node:events";
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { afterEach, describe, expect, it, vi } from "vitest";
import { CONFIG_SLOT } from "../scripts/page-config.mjs";
import type { MenuPress } from "./host";
import { startShell } from "./main";
import { labelsOf, press, TEST_CONFIG, TestHost } from "./test-host";

const ERRORS = ["uncaughtException", "unhandledRejection"];
const events: EventEmitter = process;
/**
 * Taken while the file loads, before any shell has started: these handlers belong to others and
 * must stay.
 */
const before = ERRORS.map((name) => events.listeners(name));

// else what fails in a later test would only stand in a shell's log
afterEach(() => {
  for (const [place, name] of ERRORS.entries()) {
    // The place in ERRORS is also the place in the earlier lists, so both must keep the same
    // order.
    const added = events.listeners(name).filter((act) => !before[place]?.includes(act));
    for (const act of added) events.off(name, act as () => void);
  }
});

function write(file: string, text: string): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
}

/**
 * The environment is empty by default and not the process's own, so a VELK_FORCE_PROD set on the
 * machine can't change the results.
 */
async function start(change: Partial<TestHost> = {}, env: NodeJS.ProcessEnv = {}) {
  const host = Object.assign(new TestHost(), change);
  // The slot in the page is where the configuration goes when the page is served; a later test
  // looks for an API origin there.
  write(join(host.folders.dist, "index.html"), `<html>${CONFIG_SLOT}</html>`);
  const shell = await startShell(host, TEST_CONFIG, env);
  return { host, shell };
}

describe("start", () => {
  it("opens one window; a second program brings it forward and ends", async () => {
    const { host } = await start();
    const window = host.window("main");
    // The window is opened hidden and shown by its "painted" event.
    expect(window.isVisible()).toBe(false);
    window.emit("painted");
    expect(window.isVisible()).toBe(true);
    window.minimize();
    host.startAgain();
    expect([window.isMinimized(), window.hasFocus, host.windows.length]).toEqual([false, true, 1]);

    // Without the lock, startShell quits and returns before it sets up the modules, so no window
    // is ever opened.
    const second = await start({ isFirst: false });
    expect([second.host.hasQuit, second.host.windows.length]).toEqual([true, 0]);
  });

  it("quits from the tray, and with its last window", async () => {
    const { host } = await start();
    // With the tray setting on, as it is at first, closing only hides the window, and the program
    // goes on.
    host.window("main").close();
    expect(host.hasQuit).toBe(false);
    press(host.tray?.menu ?? [], "Выйти");
    // No shortcut may stay registered: the handler for quitting releases them.
    expect([host.hasQuit, host.shortcuts.size]).toEqual([true, 0]);

    const { host: other, shell } = await start();
    // With the setting off the window really closes, and outside macOS the last one to close ends
    // the program.
    shell.writeSettings({ minimizeToTray: false });
    other.window("main").close();
    expect(other.hasQuit).toBe(true);
  });

  it("goes on without a tray and with keys that are taken", async () => {
    const { host, shell } = await start({ hasTray: false, busyShortcuts: ["CommandOrControl+Shift+Y"] });
    expect(host.window("main").loads).toEqual(["app://velk/"]);
    // The order of the two lines follows setUpModules, which creates the tray before it registers
    // the shortcut. Neither failure may keep the client from loading.
    expect(readFileSync(shell.logFile, "utf8")).toMatch(/tray failed .*\n.*shortcut busy/);
  });

  it("loads the development server when it is run from the sources", async () => {
    const { host } = await start({ isPackaged: false });
    const window = host.window("main");
    expect([window.loads, window.options.hasDevTools]).toEqual([["http://localhost:5143/"], true]);
    // The development server's page has no bundles, so these channels answer with their fallbacks.
    expect([await window.ask("ota-info"), await window.ask("ota-apply")]).toEqual([null, false]);
    const { host: forced } = await start({ isPackaged: false }, { VELK_FORCE_PROD: "1" });
    expect(forced.window("main").loads).toEqual(["app://velk/"]);
  });
});

it("serves the client's files, and the client itself for every other path inside", async () => {
  const { host } = await start();
  write(join(host.folders.dist, "assets/main.js"), "// main");
  write(join(host.folders.dist, "a b.json"), "{}");
  write(join(host.folder, "secret.json"), "{}");
  // Cuts off the rest of the line after "<html", where the configuration would get in the way of
  // comparing, and the charset after the type.
  const read = async (path: string) => {
    const { body, type } = await host.readPage(`app://velk/${path}`);
    return [path, String(body).replace(/(?<=<html).*/, ""), type.replace(/;.*/, "")];
  };
  // None of these names a file in the client's folder: a route, a folder, escaped ways up to
  // secret.json, a null byte. They get the client's page, as does index.html itself, whose query
  // and fragment don't count.
  for (const path of [
    "",
    "chat/7",
    "assets",
    "index.html?a#b",
    "..%2fsecret.json",
    "%2e%2e%2Fsecret.json",
    "%00",
  ])
    expect(await read(path)).toEqual([path, "<html", "text/html"]);
  expect(await read("assets/main.js?v=1")).toEqual(["assets/main.js?v=1", "// main", "text/javascript"]);
  // The path is decoded before the file is looked up, so "%20" finds the name with a space.
  expect(await read("a%20b.json")).toEqual(["a%20b.json", "{}", "application/json"]);
  expect(String((await host.readPage("app://velk/__report.html?lang=en")).body)).toMatch(/^<!doctype html>/);
  expect(String((await host.readPage("app://velk/")).body)).toContain(TEST_CONFIG.apiOrigins[0]);
  // "%zz" is no valid escape, so reading it fails instead of falling back to the client's page.
  await expect(host.readPage("app://velk/%zz")).rejects.toThrow();
});

describe("saved files", () => {
  // An older file already lies at the path that the dialog returns. The folder's list is handed
  // back too, so that a partial download left beside it would show.
  const saveWith = async (answer: TestHost["onFetch"], address = "https://a.invalid/film.mp4") => {
    const { host } = await start({ onFetch: answer });
    const path = join(host.folder, "saved", "film.mp4");
    write(path, "the old one");
    host.savePath = path;
    const result = await host.window("main").ask("save-file", address, "film.mp4");
    return { result, path, text: readFileSync(path, "utf8"), files: readdirSync(dirname(path)) };
  };

  it("take the place of an older one when they are whole", async () => {
    const { result, path, text, files } = await saveWith(() => new Response("the new one"));
    expect([result, text, files]).toEqual([{ success: true, path }, "the new one", ["film.mp4"]]);
  });

  // The failures come at different stages: a bad status, no response, a body that breaks off, and
  // an address refused for its protocol. In each the old content must survive, so the new file may
  // take its place only once it is complete.
  it.each<[string, TestHost["onFetch"], string?]>([
    ["HTTP 404", () => new Response("gone", { status: 404 })],
    ["fetch failed", () => Promise.reject(new Error("fetch failed"))],
    [
      "cut off",
      () => new Response(new ReadableStream({ pull: (stream) => stream.error(new Error("cut off")) })),
    ],
    ["file: can't be saved", () => new Response("root"), "file:///etc/passwd"],
  ])("leave the older one: %s", async (error, answer, address) => {
    const { result, text, files } = await saveWith(answer, address);
    expect([result, text, files]).toEqual([{ success: false, error }, "the old one", ["film.mp4"]]);
  });

  it("download nothing when the dialog is closed", async () => {
    const { host } = await start({ onFetch: vi.fn() });
    const result = await host.window("main").ask("save-file", "https://a.invalid/", "a");
    // An empty list of calls means that the dialog comes before the first request.
    expect([result, vi.mocked(host.onFetch).mock.calls]).toEqual([{ success: false, canceled: true }, []]);
  });
});

describe("menus", () => {
  // A press on bare page; each row below changes only the fields that it is about.
  const nothing: MenuPress = {
    x: 3,
    y: 4,
    isEditable: false,
    can: { undo: false, redo: false, cut: false, copy: false, paste: false },
    selection: "",
    link: "",
    image: "",
  };
  const link = "https://a.invalid/";
  // Brackets mark entries that are disabled. Only pasting is possible in this row, so it stands
  // without them, as does selecting everything.
  const edit = [
    "(Отменить)",
    "(Повторить)",
    "-",
    "(Вырезать)",
    "(Копировать)",
    "Вставить",
    "-",
    "Выделить всё",
  ];

  // No labels means that no menu pops up at all, rather than an empty one.
  it.each<[string, Partial<MenuPress>, string[] | undefined]>([
    ["nothing", {}, undefined],
    ["an empty field", { isEditable: true, can: { ...nothing.can, paste: true } }, edit],
    ["a linked picture", { link, image: link }, ["Копировать ссылку", "-", "Копировать картинку"]],
    ["text in a link", { link, selection: "a" }, ["Копировать", "-", "Копировать ссылку"]],
  ])("of a right click on %s", async (_, place, labels) => {
    const { host } = await start();
    const window = host.window("main");
    window.emit("menu", { ...nothing, ...place });
    const [menu] = window.popUps;
    expect(menu && labelsOf(menu)).toEqual(labels);
    if (place.link && menu) press(menu, "Копировать ссылку");
    if (place.image && menu) press(menu, "Копировать картинку");
    expect(host.clipboard).toBe(place.link ?? "");
    // A picture is copied by the point that was clicked, so the coordinates of the press must come
    // through unchanged.
    expect(window.copiedImages).toEqual(place.image ? [{ x: 3, y: 4 }] : []);
  });

  it("of the tray speak the client's language and keep their tick", async () => {
    const { host, shell } = await start();
    // A function, because the menu has to be read again after the language or the tick has
    // changed.
    const menu = () => host.tray?.menu ?? [];
    expect(labelsOf(menu())).toEqual([
      "Открыть OVK",
      "Мини-плеер",
      "Перевести скопированное",
      "-",
      "Сворачивать в трей при закрытии",
      "-",
      "Отправить отчёт об ошибке…",
      "Перезагрузить окно",
      "-",
      "Выйти",
    ]);
    host.window("main").say("set-lang", "en");
    // The English label is found directly after "set-lang", so the tray's menu must be rebuilt
    // before that message has been dealt with.
    press(menu(), "Minimize to tray on close");
    expect([shell.trayEnabled(), menu()[4]]).toEqual([false, expect.objectContaining({ isTicked: false })]);
  });

  it("stand above the screen on macOS alone", async () => {
    expect((await start()).host.appMenu).toBeNull();
    const { host } = await start({ platform: "darwin" });
    // Three of the entries show the name of a role instead of a label.
    expect(labelsOf(host.appMenu ?? [])).toEqual(["appMenu", "editMenu", "Вид", "windowMenu", "Помощь"]);
  });
});

it("hands copied text to the translator, and waits for a client that is just starting", async () => {
  const { host } = await start({ clipboard: "안녕" });
  const pressKeys = () => host.shortcuts.get("CommandOrControl+Shift+Y")?.();
  const window = host.window("main");
  const heard = () => window.heardOn("translate-clipboard");
  pressKeys();
  await vi.waitFor(() => expect(window.hasFocus).toBe(true));
  // The window comes forward at once, but the text waits until the client has said "ota-ready";
  // sent earlier, it might find nobody listening.
  expect(heard()).toEqual([]);
  window.say("ota-ready");
  await vi.waitFor(() => expect(heard()).toEqual([["안녕"]]));
  // Empty text is sent on as well, and without a second "ota-ready", since the client is known to
  // be there.
  host.clipboard = "";
  pressKeys();
  await vi.waitFor(() => expect(heard()).toEqual([["안녕"], [""]]));
});
