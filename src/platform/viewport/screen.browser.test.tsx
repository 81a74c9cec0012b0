/*
 * Tries the viewport helpers in a real browser, resizing its window as needed. A helper is called
 * or rendered, the viewport or the focus changes, and the result is read from the page: a text,
 * the `--app-height` property or a scroll offset. The watchers return an undo function, which the
 * tests call themselves because `cleanup()` just unmounts React trees.
 */
import { cleanup, render, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { centreFocusedFields, updateAppHeight, useNarrowScreen, watchAppHeight } from ".";

afterEach(() => {
  cleanup();
  localStorage.clear();
  vi.restoreAllMocks();
});

const height = () => document.documentElement.style.getPropertyValue("--app-height");

function Layout() {
  return <output>{useNarrowScreen() ? "narrow" : "wide"}</output>;
}

it("lays out by width and height, and follows the window", async () => {
  render(<Layout />);
  // The query asks for 768 px of width and 500 px of height: 700 × 900 fails the first, 800 × 480
  // the second.
  for (const [width, heightPx, layout] of [
    [700, 900, "narrow"],
    [800, 600, "wide"],
    [800, 480, "narrow"],
  ] as const) {
    await page.viewport(width, heightPx);
    await vi.waitFor(() => expect(screen.getByRole("status").textContent).toBe(layout));
  }
});

it("publishes the page's height, never below 200 px", async () => {
  const undo = watchAppHeight();
  await page.viewport(400, 640);
  await vi.waitFor(() => expect(height()).toBe("640px"));
  undo();
  await page.viewport(400, 150);
  updateAppHeight();
  expect(height()).toBe("200px");
});

// The field spans 150 to 170 in an area 200 px high. Centred, its middle at 160 stands at 100, so
// the offset is 60. A computer leaves a visible field alone, and from 400 it scrolls just far
// enough to show the field's top, at 150.
it.each([
  { device: "a phone", isTouch: true, from: 0, to: 60 },
  { device: "a computer", isTouch: false, from: 0, to: 0 },
  { device: "a computer, out of sight", isTouch: false, from: 400, to: 150 },
])("brings a focused field to where one can write: on $device", async ({ isTouch, from, to }) => {
  await page.viewport(400, 600);
  const ask = window.matchMedia.bind(window);
  vi.spyOn(window, "matchMedia").mockImplementation((query) =>
    query === "(pointer: coarse)" ? ({ matches: isTouch } as MediaQueryList) : ask(query),
  );
  localStorage.setItem("velk:motion", "off"); // it jumps there, so that nothing has to be waited for
  const undo = centreFocusedFields();
  render(
    <div data-testid="area" style={{ height: 200, overflow: "auto" }}>
      <div style={{ height: 150 }} />
      <input style={{ height: 20, display: "block" }} />
      <div style={{ height: 500 }} />
    </div>,
  );
  const area = screen.getByTestId("area");
  const field = screen.getByRole("textbox");
  const scrolled = vi.spyOn(field, "scrollIntoView");
  area.scrollTop = from;
  field.focus({ preventScroll: true });
  await vi.waitFor(() => expect(scrolled).toHaveBeenCalled());
  expect(Math.abs(area.scrollTop - to)).toBeLessThan(10);
  undo();
});
