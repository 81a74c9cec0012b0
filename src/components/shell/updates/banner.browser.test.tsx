/*
 * Renders the real banner against a made-up host and server. `openInShell` supplies a desktop
 * bridge whose updater says what the test tells it, while every `fetch` is answered with `newest`.
 * Together they cover the shell's own update, the offer from the servers when the shell can't
 * update itself, and a plain browser without a bridge.
 */
import { cleanup, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { DesktopBridge, UpdateState } from "@/platform/host";
import { toasts } from "@/platform/toast";
import type { AppVersionFile } from "@/server/api/records";
import UpdateBanner from "./UpdateBanner";
import "@/styles/index.css";

// Hoisted above the imports, so that the language is stored before a module can read it; the tests
// look for the Russian texts.
vi.hoisted(() => localStorage.setItem("velk:lang", "ru"));

let newest: AppVersionFile;

beforeEach(() => {
  // Closing the banner stores its version. The third test closes 99.1, which would otherwise stay
  // hidden in the fourth.
  localStorage.removeItem("update_dismissed_version");
  newest = { version: "99.1", notes: "быстрее", files: { linux: "https://dl.invalid/ovk.AppImage" } };
  // Reads `newest` at each call, so a test can publish another version halfway through.
  vi.stubGlobal("fetch", async () => Response.json(newest));
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

/**
 * A `section` with a label has the role of a region, which is how the strip is found.
 */
const banner = () => screen.queryByRole("region");
const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));
const shows = (text: string) => vi.waitFor(() => expect(banner()?.textContent).toContain(text));

/** A shell whose updater says what the test lets it say. */
function openInShell(bridge: DesktopBridge = {}) {
  // Does nothing until the banner subscribes through `onUpdate` and puts its own callback here.
  let tell = (_: UpdateState) => {};
  const shell: DesktopBridge = {
    // An answer of ok keeps the banner from asking the servers. A test replaces it through
    // `bridge`, which is spread last.
    checkUpdate: async () => ({ ok: true, version: "2" }),
    onUpdate: (callback) => {
      tell = callback;
      return () => {};
    },
    downloadUpdate: vi.fn(async () => ({ ok: true }) as const),
    applyUpdate: vi.fn(),
    ...bridge,
  };
  vi.stubGlobal("desktopBridge", shell);
  render(<UpdateBanner />);
  return { shell, tell: (state: UpdateState) => tell(state) };
}

// Follows one version through all three states. A press on the button only calls the shell; the
// strip moves on when the next state is told.
it("downloads what the shell has found, and restarts into it", async () => {
  const { shell, tell } = openInShell();
  tell({ state: "available", version: "2", notes: "новые звуки" });
  await shows("Версия 2 — новые звуки");
  await press("Обновить");
  expect(shell.downloadUpdate).toHaveBeenCalledOnce();
  tell({ state: "downloading", percent: 40 });
  await shows("Качаю… 40%");
  expect(screen.queryAllByRole("button")).toEqual([]);
  tell({ state: "downloaded", version: "2" });
  await shows("Обновление готово");
  await press("Перезапустить");
  expect(shell.applyUpdate).toHaveBeenCalledOnce();
});

// Version 2 is told twice more after closing, as available and as downloaded, and both are ignored
// because the stored version matches. Version 3 doesn't match and is shown.
it("keeps a version away that somebody closed, until there is another", async () => {
  const { tell } = openInShell();
  tell({ state: "available", version: "2", notes: "" });
  await shows("Версия 2");
  await press("Закрыть");
  tell({ state: "available", version: "2", notes: "" });
  tell({ state: "downloaded", version: "2" });
  expect(banner()).toBeNull();
  tell({ state: "available", version: "3", notes: "" });
  await shows("Версия 3");
});

// The refused check leads to the servers' 99.1, whose file is passed on with the name taken from
// the end of its address. Once 99.1 is closed, each error told by the shell starts another look at
// the servers, and 99.2 is shown because only 99.1 was dismissed.
it("offers what the servers name when the shell can't update itself", async () => {
  const installUpdate = vi.fn(async () => ({ ok: false, error: "HTTP 404" }) as const);
  const { tell } = openInShell({ checkUpdate: async () => ({ ok: false, reason: "deb" }), installUpdate });
  await shows("Версия 99.1 — быстрее");
  await press("Обновить");
  expect(installUpdate).toHaveBeenCalledWith("https://dl.invalid/ovk.AppImage", "ovk.AppImage");
  expect(toasts.get().at(-1)).toMatchObject({ text: "Не удалось установить обновление: HTTP 404" });
  await press("Закрыть");
  tell({ state: "error", message: "offline" });
  newest = { version: "99.2" };
  tell({ state: "error", message: "offline" });
  await shows("Версия 99.2");
  // nothing to install, and no page of downloads inside the app
  expect(screen.queryByRole("button", { name: "Обновить" })).toBeNull();
});

// No bridge is set here, so the offer isn't a desktop one and its button opens a page. The spy
// keeps a real window from opening and is restored by hand, since `afterEach` only undoes stubbed
// globals.
it("leads from a browser to the downloads", async () => {
  const open = vi.spyOn(window, "open").mockReturnValue(null);
  render(<UpdateBanner rounded />);
  await shows("Версия 99.1");
  await press("Скачать");
  expect(open.mock.calls[0]?.[0]).toMatch(/\/apk\/$/);
  open.mockRestore();
});
