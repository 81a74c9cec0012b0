/*
 * Drives the real shell through a host that has no screen, and checks what it leaves behind: files
 * on disk, calls the host recorded and the state of its windows. A test takes a host, prepares
 * files or fields on it, starts the shell with `startTestShell`, then plays the page or the user.
 * A new host gets a fresh folder; giving it the folder of an earlier one stands for a restart.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { afterEach, describe, expect, it, vi } from "vitest";
import { SHELL_DICT } from "./language";
import { startTestShell, TestHost } from "./test-host";

/**
 * The data folder has to be made here, since a new host creates only its parent.
 */
function withSettings(text: string): TestHost {
  const host = new TestHost();
  mkdirSync(host.folders.userData, { recursive: true });
  writeFileSync(join(host.folders.userData, "settings.json"), text);
  return host;
}
const settingsOf = (host: TestHost) =>
  JSON.parse(readFileSync(join(host.folders.userData, "settings.json"), "utf8"));

afterEach(() => void vi.useRealTimers());

describe("settings", () => {
  // The first two don't parse; the next three do, but not to a plain object, so they count as an
  // empty one. In the last each field is wrong: "left" has no x and y, "de" is no language of the
  // shell, and 0 is not `false`, so the tray stays on.
  it.each(["", "{", "null", "[1]", '"on"', '{"playerWidgetPos":"left","lang":"de","minimizeToTray":0}'])(
    "reads %j as the defaults",
    (text) => {
      const { shell } = startTestShell(withSettings(text));
      expect(shell.readSettings()).toEqual({
        minimizeToTray: true,
        lang: undefined,
        playerWidget: false,
        playerWidgetPos: undefined,
      });
    },
  );

  it("lays what is written over the fields that are there, unknown ones too", () => {
    const { shell, host } = startTestShell(withSettings('{"later":1,"playerWidget":true}'));
    shell.writeSettings({ playerWidget: false, playerWidgetPos: { x: 1, y: 2 } });
    expect(settingsOf(host)).toEqual({ later: 1, playerWidget: false, playerWidgetPos: { x: 1, y: 2 } });
  });

  it("logs what can't be written and goes on", () => {
    const { shell, host } = startTestShell();
    mkdirSync(dirname(host.folders.userData), { recursive: true });
    // `mkdirSync` fails when a file has the folder's name, even with `recursive`. The log lies in
    // another folder, so the failure can still be written down.
    writeFileSync(host.folders.userData, "a file in the folder's place");
    shell.writeSettings({ playerWidget: true });
    expect(readFileSync(shell.logFile, "utf8")).toMatch(/^\S+Z settings write failed E/m);
  });
});

describe("log", () => {
  it("writes a line of any parts, and keeps the end of a long file at the next start", () => {
    const host = new TestHost();
    const { shell } = startTestShell(host);
    shell.logLine("ready", { a: 1 }, undefined, 7, null, new Error("broken"));
    const text = readFileSync(shell.logFile, "utf8");
    expect(text).toMatch(
      /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z ready \{"a":1\} {2}7 null Error: broken\n/m,
    );

    // 12 characters times 500,000 make about 6 million, far more than may be kept. What is left
    // must begin with a whole line, so the cut can't fall inside one.
    writeFileSync(shell.logFile, `${"an old line\n".repeat(500_000)}the last one\n`);
    startTestShell(new TestHost(host.folder));
    const kept = readFileSync(shell.logFile, "utf8");
    expect(kept.length).toBeLessThan(1_100_000);
    expect(kept).toMatch(/^an old line\n(an old line\n)*the last one\n$/);
  });

  it("falls back to the user's folder", () => {
    const host = new TestHost();
    const { shell } = startTestShell(Object.assign(host, { folders: { ...host.folders, logs: null } }));
    expect(shell.logFile).toBe(join(host.folders.userData, "main.log"));
  });
});

describe("main window", () => {
  it("hides when it is closed, comes back, and closes when the user wants that or quits", () => {
    const { shell, host, window } = startTestShell();
    window.close();
    expect([window.isGone(), window.isVisible()]).toEqual([false, false]);
    window.minimize();
    shell.focusMainWindow();
    expect([window.isVisible(), window.isMinimized(), window.hasFocus]).toEqual([true, false, true]);

    shell.writeSettings({ minimizeToTray: false });
    window.close();
    expect(window.isGone()).toBe(true);

    // with a small window still open the program lives on, and must find back to its client
    shell.focusMainWindow();
    const second = host.window("main");
    expect(second.loads).toEqual(["app://velk/"]);
    shell.writeSettings({ minimizeToTray: true });
    second.close();
    expect(second.isGone()).toBe(false);
    shell.isQuitting = true;
    second.close();
    expect([second.isGone(), shell.mainWindow()]).toEqual([true, null]);
  });

  it("loads a dead page once in ten seconds", () => {
    vi.useFakeTimers();
    const { window } = startTestShell();
    const reloads = (seconds: number, reason = "crashed") => {
      vi.advanceTimersByTime(seconds * 1000);
      window.emit("pageGone", reason, 1);
      return window.loads.filter((load) => load === "reload").length;
    };
    // The count runs on, and the page dies at 0, 5, 10 and 30 seconds: the first time reloads, the
    // second comes too soon, the third is ten seconds after that reload, and the clean exit adds
    // none.
    expect([reloads(0), reloads(5), reloads(5), reloads(20, "clean-exit")]).toEqual([1, 1, 2, 2]);
  });

  it("asks once for each stall, and ends the process of a page that hangs", async () => {
    const { host, window } = startTestShell();
    window.emit("stalled");
    window.emit("stalled");
    await vi.waitFor(() => expect(host.questions).toHaveLength(1));
    expect(window.loads).not.toContain("restart");
    // Lets the shell finish with the first answer, 0 for waiting; a stall that comes while a
    // question is open is not asked about again.
    await Promise.resolve();
    host.pressed = 1;
    window.emit("stalled");
    await vi.waitFor(() => expect(window.loads).toContain("restart"));
    expect(host.questions[1]?.buttons).toEqual(["Подождать", "Перезагрузить"]);
  });

  it("leads nowhere else: web addresses open in the browser, others nowhere", () => {
    const { host, window } = startTestShell();
    const { mayLoad, onRefused } = window.options;
    expect(
      ["app://velk/chat/1", "app://other/", "https://ovk.invalid/"].map((url) => mayLoad?.(url)),
    ).toEqual([true, false, false]);
    // Two of these are web addresses once parsed: the space becomes %20, the leading blank goes
    // and a slash is added. The bare scheme has no host and doesn't parse.
    for (const url of [
      "https://a.invalid/x y",
      "file:///etc/passwd",
      "ms-run:x",
      "http:",
      " http://b.invalid",
    ])
      onRefused?.(url);
    expect(host.outside).toEqual(["https://a.invalid/x%20y", "http://b.invalid/"]);
  });
});

describe("channels", () => {
  it("hear only the page they belong to, and no frame in it", async () => {
    const { shell, host, window } = startTestShell();
    const heard: unknown[] = [];
    shell.hear("say", "main", (_window, value) => heard.push(value));
    shell.answer("ask", "main", (_window, value) => value);
    const toast = host.openWindow({ kind: "toast", title: "", width: 1, height: 1 });
    window.say("say", 1);
    window.sayFromFrame("say", 2);
    toast.say("say", 3);
    expect(heard).toEqual([1]);
    expect(await window.ask("ask", "you")).toBe("you");
    await expect(window.askFromFrame("ask", "you")).rejects.toThrow();
    await expect(toast.ask("ask", "you")).rejects.toThrow();
  });
});

describe("language", () => {
  it("is the system's until the client has spoken, then the client's, also after a restart", () => {
    const host = Object.assign(new TestHost(), { systemLocale: null as string | null });
    const { shell, window } = startTestShell(host);
    expect(shell.tr("Выйти")).toBe("Выйти");
    host.systemLocale = "en-GB";
    expect(shell.tr("Выйти")).toBe("Quit");
    expect(existsSync(join(host.folders.userData, "settings.json"))).toBe(false);

    let redrawn = 0;
    shell.onRedrawTray(() => redrawn++);
    // Only the first "ko" changes something; the repeat, an unknown language and a value that is
    // no string neither redraw the tray nor alter the file.
    for (const lang of ["ko", "ko", "de", null]) window.say("set-lang", lang);
    expect([shell.tr("Выйти"), settingsOf(host), redrawn]).toEqual(["종료", { lang: "ko" }, 1]);
    expect(startTestShell(new TestHost(host.folder)).shell.getShellLang()).toBe("ko");
  });

  it("fills values in and leaves unknown texts as they are", () => {
    const { shell } = startTestShell();
    // `$&` would insert the match if it were given to `replace` as a plain replacement string;
    // here it must come out as it is.
    expect(shell.tr("{a} и {a}, {b}, toString", { a: "$&", b: 2 })).toBe("$& и $&, 2, toString");
  });

  it("has every text that the code names in both other languages, and no others", () => {
    const used = new Set<string>();
    for (const file of readdirSync(import.meta.dirname, { recursive: true, encoding: "utf8" })) {
      if (!/(?<!\.test|dictionary)\.ts$/.test(file)) continue;
      const code = readFileSync(join(import.meta.dirname, file), "utf8");
      // Quoted Cyrillic text counts as used if the dictionary has it, which also catches texts
      // kept in a variable or table before `tr` gets them. ё is named because it lies outside а-я.
      for (const [, text] of code.matchAll(/"([^"\n]*[а-яё][^"\n]*)"/gi)) {
        if (text && text in SHELL_DICT.en) used.add(text);
      }
      // A text given straight to `tr` counts even when the dictionary lacks it, so a missing
      // translation fails the comparison below, as does an entry that nothing uses.
      for (const [, text] of code.matchAll(/\btr\(\s*"([^"]+)"/g)) if (text) used.add(text);
    }
    expect(Object.keys(SHELL_DICT.en).sort()).toEqual([...used].sort());
    expect(Object.keys(SHELL_DICT.ko).sort()).toEqual([...used].sort());
  });
});
