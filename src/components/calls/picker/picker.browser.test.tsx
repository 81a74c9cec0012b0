/*
 * Drives ScreenPicker in a real browser through a stubbed desktop bridge, with the test playing
 * the shell. Before each test the bridge is installed and the picker rendered; the picker's
 * subscription to `onScreenPick` fills `ask`, which a test then calls to open a pick. Answers come
 * back as `pickScreen(id, withSound)`, with a null id when one leaves. The second test measures
 * layout, so it needs real rendering and hit testing.
 */
import "@/styles/index.css";
import { act, cleanup, render, screen } from "@testing-library/react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { DesktopBridge, ScreenPickOptions, ScreenSource } from "@/platform/host";
import { ScreenPicker } from ".";

/**
 * The kind follows from the id's prefix: "screen:1" gives `screen: true`, "window:1" gives false.
 */
const source = (id: string, name: string): ScreenSource => ({
  id,
  name,
  screen: id.startsWith("screen:"),
  thumb: null,
  icon: null,
});
/**
 * The screen stands second, yet the first test expects it to be chosen at the start: being first
 * in the list is not what selects it.
 */
const SOURCES = [source("window:1", "Письмо"), source("screen:1", "Screen 1"), source("window:2", "Таблица")];

const pickScreen = vi.fn();
/** The shell asks which one goes into the call. */
let ask: (options: ScreenPickOptions, sources?: readonly ScreenSource[]) => void;

beforeEach(() => {
  localStorage.clear();
  pickScreen.mockClear();
  const bridge: Partial<DesktopBridge> = {
    pickScreen,
    screenAccess: async () => "denied",
    onScreenPick: (hear) => {
      // `act` lets React finish the update before `ask` returns, so a test can look at the dialog
      // on its next line.
      ask = (options, sources = SOURCES) => act(() => hear([...sources], options));
      return () => {};
    },
  };
  vi.stubGlobal("desktopBridge", bridge);
  render(<ScreenPicker />);
});
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

const press = (name: string) => userEvent.click(screen.getByRole("button", { name }));

it("shares what one chooses, and nothing when one leaves", async () => {
  ask({ audio: true });
  expect(screen.getByRole("button", { name: "Весь экран", pressed: true })).toBe(document.activeElement);
  await screen.findByText(/macOS не даёт OVK записывать экран/);
  await userEvent.keyboard("{Enter}");
  expect(pickScreen).toHaveBeenLastCalledWith("screen:1", true);

  ask({ audio: true });
  await userEvent.click(screen.getByRole("checkbox"));
  await press("Таблица");
  await press("Показать");
  expect(pickScreen).toHaveBeenLastCalledWith("window:2", false);

  // the choice is remembered, and a shell that can't capture sound isn't asked for any
  ask({ audio: true });
  expect(screen.getByRole<HTMLInputElement>("checkbox").checked).toBe(false);
  screen.getByRole("button", { name: "Отмена" }).focus();
  await userEvent.keyboard("{Enter}");
  expect(pickScreen).toHaveBeenLastCalledWith(null, false);
  // Drops the remembered choice, so the `false` sent next comes from `audio: false` and not from
  // memory.
  localStorage.clear();
  ask({ audio: false });
  expect(screen.queryByRole("checkbox")).toBeNull();
  await userEvent.dblClick(screen.getByRole("button", { name: "Письмо" }));
  expect(pickScreen).toHaveBeenLastCalledWith("window:1", false);

  ask({}, []);
  await userEvent.keyboard("{Escape}");
  expect(pickScreen).toHaveBeenLastCalledWith(null, false);
  // Five picks, five answers: the double click above answered once, not once per click.
  expect(pickScreen).toHaveBeenCalledTimes(5);
  expect(screen.queryByRole("dialog")).toBeNull();
});

it.each([
  [1100, 700],
  [420, 600],
])("keeps its buttons in sight beside any number of windows: %d × %d", async (width, height) => {
  await page.viewport(width, height);
  ask(
    { audio: true },
    Array.from({ length: 30 }, (_, at) => source(`window:${at}`, `Окно ${at}`)),
  );
  await screen.findByText(/macOS не даёт OVK записывать экран/);
  // Asks what lies on top at the element's centre. A button's own icon counts as the button, while
  // anything covering it, or a centre outside the window, gives false.
  const isInSight = (element: HTMLElement) => {
    const { x, y, width, height } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  };
  const buttons = ["Показать", "Отмена", "Закрыть"].map((name) => screen.getByRole("button", { name }));
  // once it has moved in
  await expect.poll(() => buttons.map(isInSight)).toEqual([true, true, true]);
  const last = screen.getByRole("button", { name: "Окно 29" });
  last.scrollIntoView();
  expect([last, ...buttons].map(isInSight)).toEqual([true, true, true, true]);
});
