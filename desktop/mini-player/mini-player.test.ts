/*
 * Runs the mini player against `TestHost` instead of a real desktop. `startPlayer` wires it up,
 * the client's window reports what plays, and the tests look at the small window, the taskbar's
 * buttons or the Dock's menu that follow. Time is faked around each test, since a moved window is
 * saved only after a pause. Saved places and pictures are checked directly, without a shell.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { TaskbarButton } from "../host";
import { labelsOf, press, startTestShell, TestHost } from "../test-host";
import { setUpMiniPlayer } from ".";
import { taskbarIcon } from "./icons";
import { findPlace } from "./place";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const TRACK = {
  hasTrack: true,
  title: "Песня",
  artist: "Хор",
  playing: true,
  live: false,
  time: 3,
  duration: 60,
};
const SILENT = { ...TRACK, hasTrack: false, title: "", artist: "", playing: false };

function startPlayer(platform: TestHost["platform"] = "linux", isOn = true) {
  const host = new TestHost();
  host.platform = platform;
  const started = startTestShell(host);
  if (isOn) started.shell.writeSettings({ playerWidget: true });
  const player = setUpMiniPlayer(started.shell);
  // Leaves out destroyed windows, so a length of one after a reopening also shows that the old
  // window is gone.
  const small = () => host.windows.filter((window) => window.kind === "player" && !window.isGone());
  // `play` speaks as the client's main window. A part of the state is enough, since fields it
  // leaves out keep their held values.
  return { ...started, player, small, play: (state: object) => started.window.say("player-state", state) };
}

describe("mini player", () => {
  it("comes with a track once it is switched on, without taking the focus, and goes with the track", async () => {
    const { host, window, play, small } = startPlayer("linux", false);
    window.focus();
    play(TRACK);
    expect(small()).toEqual([]);
    window.say("player-widget", true);
    // The small window is open but not loaded yet, so this is only merged into the held state and
    // not sent.
    play({ time: 4, duration: 60 });
    const player = host.window("player");
    expect(player.isVisible()).toBe(false);
    player.emit("loaded");
    expect(player.isVisible()).toBe(true);
    expect(window.hasFocus).toBe(true);
    // One message in all: loading sends the state of that moment, with time 4, and the earlier
    // time 3 never reaches the page.
    expect(player.heardOn("state")).toEqual([[{ ...TRACK, time: 4 }]]);

    play(SILENT);
    expect(small()).toEqual([]);
    // The end of a track closes the window but leaves the setting on, which is why the next track
    // brings it back.
    expect(await window.ask("player-widget-enabled")).toBe(true);
    play(TRACK);
    expect(small()).toHaveLength(1);
    // Closing by its own button switches the setting off, so the message after it must not open
    // another window.
    host.window("player").say("player-widget-cmd", "close");
    play({ time: 5, duration: 60 });
    expect(small()).toEqual([]);
    expect(await window.ask("player-widget-enabled")).toBe(false);
  });

  it("hands its keys to the client and nothing else", () => {
    const { host, window, play } = startPlayer();
    play(TRACK);
    const player = host.window("player");
    // The last two are no commands of the player and must be dropped on the way.
    for (const id of ["prev", "toggle", "next", "stop", "format", null]) player.say("player-widget-cmd", id);
    expect(window.heardOn("player-cmd")).toEqual([["prev"], ["toggle"], ["next"], ["stop"]]);
    window.minimize();
    player.say("player-widget-cmd", "open");
    expect(window.isMinimized()).toBe(false);
  });

  it.each(["closes", "dies"])("goes when the client's window %s: its keys would do nothing", (how) => {
    const { window, play, small } = startPlayer();
    play(TRACK);
    // Either way silence is laid over the state, and without a track the small window is closed.
    if (how === "dies") window.emit("pageGone", "crashed", 1);
    else window.destroy();
    expect(small()).toEqual([]);
  });

  it("is there anew, in the new language, when the client changes it", () => {
    const { host, window, play, small, player } = startPlayer();
    play(TRACK);
    expect(host.window("player").html).toContain('title="Следующий"');
    // The texts are fixed in the page, so a new language closes the window and opens another;
    // still only one may be left.
    window.say("set-lang", "ko");
    expect(small()).toHaveLength(1);
    expect(host.window("player").html).toContain('title="다음"');
    expect(labelsOf([player.menuItem()])).toEqual(["미니 플레이어"]);
  });

  it("reads no settings while only the time goes on", () => {
    const { shell, play } = startPlayer("linux", false);
    play(TRACK);
    // Watched only from here on, because the first message of a track does read the settings.
    // Those below change nothing but the time.
    const read = vi.spyOn(shell, "readSettings");
    for (let time = 4; time < 60; time++) play({ time, duration: 60 });
    expect(read).not.toHaveBeenCalled();
  });

  it("returns to where it was left", async () => {
    const { host, shell, play } = startPlayer();
    play(TRACK);
    // The upper right corner: 1920 − 360 for the window − 16 for the gap = 1544.
    expect(host.window("player").area()).toMatchObject({ x: 1544, y: 16 });
    host.window("player").emit("move"); // the system has put it there
    // Longer than the 400 ms after which a move is saved, so a wrongly saved place would show up.
    await vi.advanceTimersByTimeAsync(1000);
    expect(shell.readSettings().playerWidgetPos).toBeUndefined();
    // Each move restarts the wait, and the last one, x = 100, is the place that must be kept.
    for (const x of [300, 200, 100]) {
      host.window("player").moveTo(x, 50);
      host.window("player").emit("move");
    }
    await vi.advanceTimersByTimeAsync(1000);
    play(SILENT);
    play(TRACK);
    expect(host.window("player").area()).toMatchObject({ x: 100, y: 50 });
  });
});

const LEFT = { x: -1000, y: 0, width: 1000, height: 700 };
const PRIMARY = { x: 0, y: 24, width: 1920, height: 1016 };
/**
 * Derived from `PRIMARY`: 1920 − 360 − 16 = 1544 across and 24 + 16 = 40 down.
 */
const CORNER = { x: 1544, y: 40 };
// The limits on the primary screen are x = 1920 − 40 = 1880 and y = 24 + 1016 − 30 = 1010, so 1881
// and 1011 are each one pixel too far.
it.each([
  ["on the second screen", { x: -900, y: 10 }, { x: -900, y: 10 }],
  ["40 pixels still on the screen", { x: 1880, y: 24 }, { x: 1880, y: 24 }],
  ["too far to the right", { x: 1881, y: 24 }, CORNER],
  ["below every screen", { x: 100, y: 1011 }, CORNER],
  ["nowhere yet", undefined, CORNER],
])("the mini player left %s opens at %j", (_where, saved, place) => {
  expect(findPlace(saved, [PRIMARY, LEFT])).toEqual(place);
});
it("the mini player left on a screen that is gone opens in the corner of the primary one", () => {
  expect(findPlace({ x: -900, y: 10 }, [PRIMARY])).toEqual(CORNER);
});

describe("the taskbar of Windows", () => {
  // Disabled buttons are put in parentheses.
  const describeButtons = (buttons: TaskbarButton[]) =>
    buttons.map(({ tooltip, isEnabled }) => (isEnabled ? tooltip : `(${tooltip})`)).join(" ");

  it.each([
    [TRACK, "Предыдущий Пауза Следующий Стоп"],
    [{ ...TRACK, playing: false }, "Предыдущий Играть Следующий Стоп"],
    [{ ...TRACK, live: true }, "(Предыдущий) Пауза (Следующий) Стоп"],
    [SILENT, ""],
  ])("has the player's keys for %j", (state, buttons) => {
    const { window, play } = startPlayer("win32");
    // Another track comes first, so that the silent case has buttons to take away instead of
    // merely never getting any.
    play({ ...TRACK, title: "earlier" });
    play(state);
    expect(describeButtons(window.taskbarButtons)).toBe(buttons);
  });

  it("gets smooth white pictures, drawn once", () => {
    const { size, pixels } = taskbarIcon("play");
    const alpha = (x: number, y: number) => pixels[(y * size + x) * 4 + 3];
    // The points are well inside, left of the edge at x = 6, at the tip with 5 of 16 samples (80),
    // and at the upper corner with 12 of 16 (191).
    expect([alpha(7, 10), alpha(5, 10), alpha(15, 10), alpha(6, 4)]).toEqual([255, 0, 80, 191]);
    expect(pixels.filter((_value, at) => at % 4 !== 3).every((value) => value === 255)).toBe(true);
    expect(taskbarIcon("play").pixels).toBe(pixels);
  });
});

describe("the Dock's menu", () => {
  // The long title is cut by whole characters: each note takes two UTF-16 units, yet 60 of them
  // stay unbroken.
  it.each([
    [TRACK, "(Песня — Хор)|Пауза|Следующий|Предыдущий|Стоп|-|Мини-плеер"],
    [{ ...TRACK, live: true, playing: false }, "(Песня — Хор)|Играть|Стоп|-|Мини-плеер"],
    [{ ...TRACK, title: "", artist: "" }, "(OVK)|Пауза|Следующий|Предыдущий|Стоп|-|Мини-плеер"],
    [
      { ...TRACK, title: "🎵".repeat(70) },
      `(${"🎵".repeat(60)})|Пауза|Следующий|Предыдущий|Стоп|-|Мини-плеер`,
    ],
    [SILENT, "Мини-плеер"],
  ])("names what plays: %j", (state, labels) => {
    const { host, play } = startPlayer("darwin");
    play(state);
    expect(labelsOf(host.dockMenu).join("|")).toBe(labels);
  });

  it("ticks the small window's entry as the user presses it", async () => {
    const { host, shell } = startPlayer("darwin", false);
    // The first Dock menu is set once the host is ready; before that there is no entry to press.
    await host.whenReady();
    press(host.dockMenu, "Мини-плеер");
    expect(shell.readSettings().playerWidget).toBe(true);
    expect(host.dockMenu).toMatchObject([{ isTicked: true }]);
  });
});
