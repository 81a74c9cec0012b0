/*
 * Checks screen sharing and page permissions on a test host. `host.capture` plays a page that asks
 * for a screen, and its promise gives what the shell replied, null for a refusal. In between, the
 * client's window hears `screen-pick` with the list and says `screen-picked` with the choice.
 */
import { describe, expect, it } from "vitest";
import type { CaptureSource } from "../host";
import { startTestShell, TestHost } from "../test-host";
import { allowMediaPermissions, setupScreenShare } from ".";

/**
 * One of each kind, since the `screen` flag is taken from the start of the id.
 */
const SOURCES: CaptureSource[] = [
  { id: "screen:0", name: "Экран 1", thumb: "data:image/png;base64,AA", icon: null },
  { id: "window:7", name: "Заметки", thumb: null, icon: null },
];

/**
 * The host can be given ready-made, for the cases that need another platform or kernel.
 */
function startScreen(host = new TestHost()) {
  host.sources = SOURCES;
  const started = startTestShell(host);
  setupScreenShare(started.shell);
  return started;
}
/**
 * Runs after the promise callbacks that are already waiting, so the list has reached the client by
 * then.
 */
const settled = () => new Promise((done) => setImmediate(done));

describe("sharing a screen", () => {
  // Sound needs both sides: the request must want it and the user must tick it. An id that wasn't
  // in the list refuses the request, as null does.
  it.each([
    ["a screen with sound", true, ["screen:0", true], { sourceId: "screen:0", withSound: true }],
    ["a window without", true, ["window:7", false], { sourceId: "window:7", withSound: false }],
    ["sound nobody asked for", false, ["window:7", true], { sourceId: "window:7", withSound: false }],
    ["something that wasn't offered", true, ["screen:9", true], null],
    ["nothing", true, [null, false], null],
  ])("answers with what the user chose: %s", async (_case, wantsSound, picked, choice) => {
    const { host, window } = startScreen();
    const capture = host.capture(wantsSound);
    await settled();
    expect(window.heardOn("screen-pick")).toEqual([
      [
        [
          { ...SOURCES[0], screen: true },
          { ...SOURCES[1], screen: false },
        ],
        { audio: wantsSound },
      ],
    ]);
    window.say("screen-picked", ...picked);
    expect(await capture).toEqual(choice);
    // A second click finds no request waiting and must do no harm.
    window.say("screen-picked", "screen:0", true);
  });

  it("ends a request when a newer one comes, whose answer no earlier list or click can be", async () => {
    const { host, window } = startScreen();
    const lists: { give: (sources: CaptureSource[]) => void; fail: (error: Error) => void }[] = [];
    // Each list is held back, so the test decides in which order they arrive or fail.
    host.listScreens = () => new Promise((give, fail) => void lists.push({ give, fail }));
    const first = host.capture();
    const second = host.capture();
    const third = host.capture();
    expect([await first, await second]).toEqual([null, null]);
    lists[0]!.fail(new Error("too late"));
    // The third request has no list yet, so this click is ignored; taken as an answer, it would
    // refuse that request.
    window.say("screen-picked", null, false);
    lists[2]!.give(SOURCES);
    await settled();
    // The list of the ended second request must not reach the client, which has heard just one.
    lists[1]!.give([]);
    await settled();
    expect(window.heardOn("screen-pick")).toHaveLength(1);
    window.say("screen-picked", "screen:0", false);
    expect(await third).toEqual({ sourceId: "screen:0", withSound: false });
  });

  it("fails at once where the system lists nothing or no window is left to choose in", async () => {
    const { host, window } = startScreen();
    host.listScreens = () => Promise.reject(new Error("no portal"));
    expect(await host.capture()).toBeNull();
    host.listScreens = async () => SOURCES;
    window.destroy();
    expect(await host.capture()).toBeNull();
  });

  it.each([
    ["21.6.0", false],
    ["22.0.0", true],
  ])("offers the computer's sound on macOS with kernel %s: %j", async (kernel, audio) => {
    const { host, window } = startScreen(Object.assign(new TestHost(), { platform: "darwin", kernel }));
    const capture = host.capture(true);
    await settled();
    expect(window.heardOn("screen-pick")[0]?.[1]).toEqual({ audio });
    // The page asks for sound in both cases, even where it wasn't offered; the shell checks the
    // kernel again before it answers.
    window.say("screen-picked", "screen:0", true);
    expect(await capture).toEqual({ sourceId: "screen:0", withSound: audio });
  });
});

// `loopback-network` is refused to the client too, because it is granted only where the host isn't
// packaged.
it.each([
  ["media", true, true],
  ["pointerLock", true, true],
  ["display-capture", true, false],
  ["screen-wake-lock", true, false],
  ["loopback-network", false, false],
  ["usb", false, false],
  ["openExternal", false, false],
])("the permission %s goes to the client: %j, to frames of others: %j", (permission, client, frames) => {
  const host = new TestHost();
  allowMediaPermissions(host);
  expect([host.isGranted(permission, true), host.isGranted(permission, false)]).toEqual([client, frames]);
});
