/*
 * Checks the menu and the overlay in a real browser, with events fired by hand and a clock that
 * moves only when told. The menu tests collect whatever the field and the callbacks hear in one
 * list, so order and leaks show up together. The overlay tests step through time and count the
 * copies on the page, the calls of onDone and the vibrations.
 */
import "@/styles/index.css";
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import { afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "@/platform/i18n";
import { setMotionEnabled } from "@/platform/motion";
import type { EffectPayload } from ".";
import EffectMenu from "./EffectMenu";
import MessageEffectOverlay from "./playing/MessageEffectOverlay";

// nothing vibrates before the first tap
beforeAll(() => userEvent.click(document.body));
beforeEach(() => {
  setLanguage("ru");
  // Set before each test, because one of them turns motion off.
  setMotionEnabled(true);
  // performance is faked together with the timeouts, so that durations measured in the code agree
  // with the timers that are advanced.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
});
afterEach(() => {
  // Unmounts while the fake clock is still in place, so that timeouts are cleared on the clock
  // that made them.
  cleanup();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * The field notes its keys in the same list: a key that slips past the menu would appear as "field
 * Enter".
 */
function openMenu() {
  const heard: string[] = [];
  render(
    <>
      <textarea onKeyDown={({ key }) => heard.push(`field ${key}`)} />
      <EffectMenu
        preview={{ text: "Ура" }}
        onPick={(kind) => heard.push(kind)}
        onClose={() => heard.push("close")}
      />
    </>,
  );
  return { heard, entry: screen.getByRole("menuitem", { name: /^Ливень/ }) };
}

it("sends what a finger has chosen, and nothing that fingers leave behind", () => {
  const { heard, entry } = openMenu();
  const layer = entry.closest("[data-keep-panel]")!;
  // the long press that opened the menu ends on the send button, and clicks where it was
  fireEvent.contextMenu(layer);
  fireEvent.touchEnd(document.body);
  fireEvent.click(entry);
  fireEvent.click(layer);
  // a finger scrolls the menu
  fireEvent.pointerDown(entry);
  fireEvent.pointerCancel(entry);
  fireEvent.touchEnd(entry);
  expect(heard).toEqual([]);

  // A whole tap: the choice falls at touchend, and the click right after it adds nothing.
  fireEvent.pointerDown(entry);
  fireEvent.touchEnd(entry);
  fireEvent.click(entry);
  expect(heard).toEqual(["rain"]);
  // After more than a second the touch is forgotten. A click without one then counts as a mouse's,
  // and on the layer the context menu and the click close once each.
  vi.advanceTimersByTime(1001);
  fireEvent.click(entry);
  fireEvent.contextMenu(layer);
  fireEvent.click(layer);
  expect(heard).toEqual(["rain", "rain", "close", "close"]);
});

it("leaves the field its focus and takes its keys", () => {
  const { heard, entry } = openMenu();
  const field = screen.getByRole("textbox");
  field.focus();
  // fireEvent returns false when the default was prevented, which here is what keeps the focus in
  // the field.
  expect([fireEvent.mouseDown(entry), document.activeElement]).toEqual([false, field]);
  // No entry has the focus yet, so ArrowUp goes to the last one.
  fireEvent.keyDown(field, { key: "ArrowUp" });
  expect(document.activeElement).toBe(screen.getByRole("menuitem", { name: /^Ярость/ }));
  field.focus();
  // with the menu open, keys don't send, write or move the focus in the page behind
  const keys = ["Enter", "Tab", "ы"].map((key) => fireEvent.keyDown(field, { key }));
  expect(keys).toEqual([false, false, false]);
  fireEvent.keyDown(field, { key: "Escape" });
  expect(heard).toEqual(["close"]);
});

const text = { text: "Ура!", entities: [] };
const play = (payload: EffectPayload) => {
  const onDone = vi.fn();
  return { onDone, ...render(<MessageEffectOverlay play={payload} onDone={onDone} />) };
};
/**
 * Inside act, so that state set by the timers is rendered before the next expectation.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));
const copies = () => document.querySelectorAll("[data-copy]").length;

it("fills the screen, and is over once", () => {
  const { onDone } = play({ kind: "burst", ...text });
  pass(1100);
  expect(copies()).toBe(2);
  pass(3000);
  expect(copies()).toBe(20);
  expect(onDone).not.toHaveBeenCalled();
  pass(9000);
  expect(onDone).toHaveBeenCalledOnce();
});

it("stops with its screen, for the hand too", () => {
  const vibrate = vi.spyOn(navigator, "vibrate").mockReturnValue(true);
  const { onDone, unmount } = play({ kind: "rage", ...text });
  pass(300);
  unmount();
  pass(9000);
  // Vibrating for 0 ms stops a vibration that is still running.
  expect(vibrate.mock.lastCall).toEqual([0]);
  // Leaving early isn't an end: onDone stays uncalled, and no timeout is left behind.
  expect([onDone.mock.calls.length, vi.getTimerCount()]).toEqual([0, 0]);
});

it("shows nothing to who wants less motion", () => {
  setMotionEnabled(false);
  const vibrate = vi.spyOn(navigator, "vibrate");
  const { onDone } = play({ kind: "scream", emoji: ["😱"] });
  expect(onDone).toHaveBeenCalledOnce();
  pass(9000);
  expect([onDone.mock.calls.length, copies(), vibrate.mock.calls.length]).toEqual([1, 0, 0]);
});
