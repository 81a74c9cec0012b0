/*
 * Drives the installer module the way the client does: startInstaller builds a shell on a test
 * host, the cases ask over the window's channels, and the results are read from the answers, the
 * "update-state" pushes and the files that the host was told to open. Updater events enter through
 * updater.emit and pass through followUpdater, whose memory of a held version decides what is
 * pushed. Environment variables steer much of this, so they are stubbed before the step that reads
 * them and restored after each test.
 */
import {
  chmodSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  writeFileSync,
} from "node:fs";
import { basename, dirname, join } from "node:path";
import { afterEach, describe, expect, it, vi } from "vitest";
import { startTestShell, TEST_CONFIG, TestHost, TestUpdater } from "../test-host";
import { setUpInstaller } from ".";

const BUCKET = `${TEST_CONFIG.bucket}installers/`;
const MIRROR = `${TEST_CONFIG.apiOrigins[3]}/dl/`;

afterEach(() => {
  vi.unstubAllEnvs();
  vi.useRealTimers();
});

/**
 * The changes are assigned last, so a test can replace the platform or the updater.
 * VELK_UPDATE_URL has to be stubbed before this call, because followUpdater reads it once, when it
 * is created.
 */
function startInstaller(change: Partial<TestHost> = {}) {
  const host = Object.assign(new TestHost(), { platform: "win32", updater: new TestUpdater(), ...change });
  const started = startTestShell(host);
  setUpInstaller(started.shell);
  const updater = host.updater as TestUpdater;
  return {
    ...started,
    host,
    updater,
    // heardOn gives one list of arguments for each message; the state is the first of them.
    pushes: () => started.window.heardOn("update-state").map(([state]) => state),
  };
}

describe("how it was installed", () => {
  // installKind looks at APPIMAGE before the path, so /tmp/.mount/ovk is an AppImage by the
  // variable alone. The last row has /opt/ in the middle of its path, and only a path that begins
  // with /opt/ or /usr/ counts as a Debian package.
  it.each([
    ["win32", "C:\\OVK\\OVK.exe", "", "native"],
    ["linux", "/opt/OVK/ovk", "", "deb"],
    ["linux", "/tmp/.mount/ovk", "/home/a/OVK.AppImage", "appimage"],
    ["linux", "/home/a/opt/ovk", "", "other"],
  ] as const)("%s at %s %s: %s", async (platform, executable, appImage, kind) => {
    vi.stubEnv("APPIMAGE", appImage);
    const { window, host, updater } = startInstaller({ platform, executable });
    expect(await window.ask("install-kind")).toBe(kind);
    updater.newest = { version: "2.0" };
    // The Debian row is unable only for now: updaterSupported looks for a package-type file, and
    // the resources folder doesn't exist yet.
    const isUnable = kind === "deb" || kind === "other";
    expect(await window.ask("update-check")).toEqual(
      isUnable ? { ok: false, reason: kind } : { ok: true, version: "2.0" },
    );
    if (kind !== "deb") return;
    // The same shell now answers differently, so the file must be looked for at each check and not
    // remembered from the start.
    mkdirSync(host.folders.resources);
    writeFileSync(join(host.folders.resources, "package-type"), "deb");
    expect(await window.ask("update-check")).toEqual({ ok: true, version: "2.0" });
  });

  it("asks nobody when it runs from the sources", async () => {
    const { window, updater } = startInstaller({ isPackaged: false });
    expect(await window.ask("update-check")).toEqual({ ok: false, reason: "dev" });
    // The refusal has to come before the updater is asked, not from a check that failed.
    expect(updater.checks).toBe(0);
  });
});

describe("the program's own updater", () => {
  it("moves to the mirror once when the feed fails, unless the feed was named", async () => {
    const { window, updater, pushes } = startInstaller();
    updater.newest = { version: "2.0" };
    // Moving the feed also clears the error, so the repeated attempt succeeds where the first one
    // failed.
    updater.setFeed = (address) => {
      updater.feed = address;
      updater.error = null;
    };
    updater.error = new Error("offline");
    expect(await window.ask("update-check")).toEqual({ ok: true, version: "2.0" });
    expect(updater.feed).toBe(MIRROR);
    // canMoveFeed went false with the first move, so this failure is passed on without another
    // attempt.
    updater.error = new Error("mirror offline");
    expect(await window.ask("update-check")).toEqual({ ok: false, error: "mirror offline" });
    // Only the second check leaves an error state: the first recovered at the mirror, and the
    // client never hears of it.
    expect(pushes()).toEqual([{ state: "error", message: "mirror offline" }]);

    vi.stubEnv("VELK_UPDATE_URL", "http://localhost:1/feed/");
    // Run from the sources, yet the check reaches the updater: a named feed lifts the "dev"
    // refusal. The feed stays unmoved after the failure.
    const named = startInstaller({ isPackaged: false });
    named.updater.error = new Error("offline");
    expect(await named.window.ask("update-check")).toEqual({ ok: false, error: "offline" });
    expect(named.updater.feed).toBe("");
  });

  it("stands by what it downloads, whatever a later check finds or fails at", async () => {
    vi.useFakeTimers();
    const { window, updater, pushes } = startInstaller();
    const available = { kind: "available", version: "2.0", notes: "" } as const;
    // download() takes its version from the last "available" event, so this must come first.
    updater.emit(available);
    await window.ask("update-download");
    updater.emit({ kind: "progress", percent: 41.6 });
    // During a download check() doesn't ask the updater; it pushes the held state again, which
    // makes the second "downloading" below. The percentage 41.6 has been rounded to 42.
    expect(await window.ask("update-check")).toEqual({ ok: true, version: "2.0" });
    updater.emit({ kind: "downloaded", version: "2.0" });
    // Both this event and "none" push the held "downloaded" state instead of their own, which with
    // the event before them makes three.
    updater.emit(available);
    updater.emit({ kind: "none" });
    updater.error = new Error("offline");
    // A check in the background that fails in this hour pushes nothing, because a version is held.
    await vi.advanceTimersByTimeAsync(60 * 60_000);
    const downloading = { state: "downloading", version: "2.0", percent: 42 };
    const downloaded = { state: "downloaded", version: "2.0" };
    expect(pushes()).toEqual([
      { state: "available", version: "2.0", notes: "" },
      downloading,
      downloading,
      downloaded,
      downloaded,
      downloaded,
    ]);
    // The updater still fails, but check() answers with the held version and pushes it once more,
    // as the seventh state.
    expect(await window.ask("update-check")).toEqual({ ok: true, version: "2.0" });
    expect(pushes().slice(6)).toEqual([downloaded]);
    // Another version than the downloaded one releases the hold and is offered as new.
    updater.emit({ ...available, version: "3.0" });
    expect(pushes().at(-1)).toMatchObject({ state: "available", version: "3.0" });
  });

  it("offers the version again when its download fails", async () => {
    const { window, updater, pushes } = startInstaller();
    updater.emit({ kind: "available", version: "2.0", notes: "" });
    // The failed download must clear the held version, else the next "available" would be pushed
    // as "downloading".
    updater.error = new Error("disk full");
    expect(await window.ask("update-download")).toEqual({ ok: false, error: "disk full" });
    updater.emit({ kind: "available", version: "2.0", notes: "" });
    expect(pushes().map((push) => (push as { state: string }).state)).toEqual([
      "available",
      "error",
      "available",
    ]);
  });

  it("closes the windows to install, and hides them again after an installation that failed", async () => {
    const { window, updater, shell, pushes } = startInstaller();
    updater.error = new Error("no rights");
    window.say("update-apply");
    // install() sets this at once and leaves the installation to setImmediate, so it must be read
    // before anything is awaited. If it stayed true after the failure, closing the window would
    // really close it instead of hiding it.
    expect(shell.isQuitting).toBe(true);
    await vi.waitFor(() => expect(shell.isQuitting).toBe(false));
    expect(pushes()).toEqual([{ state: "error", message: "no rights" }]);
  });
});

describe("an installer that the client names", () => {
  const content = (host: TestHost) => readFileSync(host.opened[0]!, "utf8");
  const leftovers = (host: TestHost) =>
    readdirSync(host.folder).filter((name) => name.startsWith("velk-update-"));

  // The first pull delivers a piece and the second fails, so the response starts with a good
  // status and breaks in its body. The mirror has to step in there too, and none of the half may
  // remain in the file.
  const brokenOff = () => {
    let pieces = 0;
    return new ReadableStream({
      pull: (body) => (pieces++ ? body.error(new Error("cut off")) : body.enqueue(Buffer.from("half of it"))),
    });
  };

  it.each([
    ["refuses", () => new Response("", { status: 503 })],
    ["breaks off", () => new Response(brokenOff())],
  ])("comes from the mirror when the public folder %s, and is handed to the system", async (_how, fail) => {
    const { host, window } = startInstaller();
    const asked: string[] = [];
    host.onFetch = (address) => {
      asked.push(address);
      return address.startsWith(MIRROR) ? new Response("installer") : fail();
    };
    expect(await window.ask("install-update", `${BUCKET}2.0/OVK.exe`, "../../OVK Setup.exe")).toEqual({
      ok: true,
    });
    // The part of the address after the public folder is kept and put behind the mirror's.
    expect(asked).toEqual([`${BUCKET}2.0/OVK.exe`, `${MIRROR}2.0/OVK.exe`]);
    expect(content(host)).toBe("installer");
    // Only the last part of the given name is used, so "../../" doesn't lead out of the download's
    // own folder, which lies directly in the temporary one.
    expect(basename(host.opened[0]!)).toBe("OVK Setup.exe");
    expect(dirname(dirname(host.opened[0]!))).toBe(host.folders.temp);
  });

  // The number is how many requests go out. A wrong protocol is refused before the first; an https
  // address outside the public folder is tried once, since the mirror has no counterpart for it.
  it.each([
    ["http://files.ovk.invalid/OVK.exe", "no installer from http:", 0],
    ["file:///etc/passwd", "no installer from file:", 0],
    ["https://elsewhere.invalid/OVK.exe", "HTTP 503", 1],
    // resolved, it lies outside the folder
    [`${BUCKET}../media/OVK.exe`, "HTTP 503", 1],
  ])("fails from %s: %s", async (address, error, requests) => {
    const { host, window } = startInstaller();
    const fetch = vi.fn(() => new Response("", { status: 503 }));
    host.onFetch = fetch;
    expect(await window.ask("install-update", address, "OVK.exe")).toEqual({ ok: false, error });
    expect(fetch).toHaveBeenCalledTimes(requests);
    // A failure opens nothing and leaves no download folder behind.
    expect([host.opened, leftovers(host)]).toEqual([[], []]);
  });

  // What counts is the part after the last slash or backslash: "a/.." leaves "..", and "b\\"
  // leaves nothing, so the fixed name takes over.
  it.each(["", ".", "..", "a/..", "b\\"])("gets a name of its own for %j", async (name) => {
    const { host, window } = startInstaller();
    host.onFetch = () => new Response("installer");
    host.openFileError = "no program for it";
    const answer = await window.ask("install-update", `${BUCKET}OVK.exe`, name);
    // When the system can't open the file, it is kept and its path goes into the answer.
    expect(answer).toEqual({ ok: false, error: "no program for it", file: host.opened[0] });
    expect(basename(host.opened[0]!)).toBe("velk-update");
  });

  it.each([
    [0, { ok: true, restart: true }],
    [126, { ok: false, error: "cancelled" }],
    [2, { ok: false, error: "dpkg exit 2" }],
    [null, { ok: false, error: "pkexec: spawn pkexec ENOENT" }],
  ])("asks for the administrator's rights for a Debian package: exit code %j", async (code, answer) => {
    const { host, shell, window } = startInstaller({ platform: "linux" });
    host.onFetch = () => new Response("package");
    // stands in for the system's password dialog
    const folder = mkdtempSync(join(host.folder, "bin-"));
    const log = join(folder, "log");
    if (code !== null) {
      // Writes each argument followed by "|", so the log shows where one ends and the next begins.
      // With a null code no script is written, and starting pkexec fails with ENOENT.
      writeFileSync(join(folder, "pkexec"), `#!/bin/sh\nprintf '%s|' "$@" > "${log}"\nexit ${code}\n`);
      chmodSync(join(folder, "pkexec"), 0o755);
    }
    // The only folder on the path, so a real pkexec is never found. The script still runs: it
    // names /bin/sh in full, and printf is built into the shell.
    vi.stubEnv("PATH", folder);
    // The file name holds shell syntax on purpose: it must reach the command as plain text.
    const reply = (await window.ask("install-update", `${BUCKET}a.deb`, "$(rm -rf ~).DEB")) as {
      file?: string;
    };
    expect(reply).toMatchObject(answer);
    if (code === 0) {
      // The answer comes before the restart, so the client can still receive it.
      expect(host.hasQuit).toBe(false);
      await vi.waitFor(() =>
        expect([shell.isQuitting, host.willRestart, host.hasQuit]).toEqual([true, true, true]),
      );
    } else {
      expect(existsSync(reply.file!)).toBe(true);
      // The pattern allows no "~" in the script after -c: the file's path must come as a separate
      // argument and never as part of the script's text.
      if (code)
        expect(readFileSync(log, "utf8")).toMatch(
          /^\/bin\/sh\|-c\|[^~]*\|sh\|\/[^|]*\/\$\(rm -rf ~\)\.DEB\|$/,
        );
    }
  });
});
