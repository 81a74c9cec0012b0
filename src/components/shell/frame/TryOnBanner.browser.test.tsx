/*
 * Renders the bar itself with the real stylesheet, since two of the tests measure its layout: that
 * it fits a narrow screen and that it pushes the screens down. The others check its two buttons.
 * The try-on is kept in a store, which afterEach empties for the next test.
 */
import "@/styles/index.css";
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, expect, it } from "vitest";
import { page } from "vitest/browser";
import { getActiveTheme, OFFERED_THEMES, setThemeTryOn } from "@/stores/theme";
import TryOnBanner from "./TryOnBanner";

afterEach(() => {
  cleanup();
  setThemeTryOn(null);
});

const open = (path: string) =>
  render(
    <MemoryRouter initialEntries={[path]}>
      <TryOnBanner />
    </MemoryRouter>,
  );

it("leads back to the editor, where it is gone", () => {
  setThemeTryOn(OFFERED_THEMES[1]!, "/profile/themes/new");
  open("/chat");
  fireEvent.click(screen.getByRole("button", { name: "К редактору" }));
  expect(screen.queryByRole("button")).toBeNull();
});

it("stays on a phone's screen with text of double size", async () => {
  await page.viewport(360, 740);
  document.documentElement.style.fontSize = "200%";
  setThemeTryOn(OFFERED_THEMES[1]!, "/profile/themes/new");
  open("/chat");
  const edges = screen.getAllByRole("button").flatMap((button) => {
    const { left, right } = button.getBoundingClientRect();
    // Three numbers for each button: left edge, right edge and the width of content that overflows
    // it. So edges[2] is the overflow of the first button, and 0 means that its text fits.
    return [left, right, button.scrollWidth - button.clientWidth];
  });
  // Before the expectation, so that a failure doesn't leave the double size to the next test.
  document.documentElement.style.removeProperty("font-size");
  expect([Math.min(...edges) >= 0, Math.max(...edges) <= 360, edges[2]]).toEqual([true, true, 0]);
});

it("covers nothing: the screens begin below it", async () => {
  setThemeTryOn(OFFERED_THEMES[1]!, "/profile/themes/new");
  render(
    <MemoryRouter initialEntries={["/chat"]}>
      <TryOnBanner />
      <h1 className="pt-(--sat)">
        <span className="block">Чаты</span>
      </h1>
    </MemoryRouter>,
  );
  const title = () => screen.getByText("Чаты").getBoundingClientRect().top;
  const button = screen.getByRole("button", { name: "Отменить примерку" });
  // Polls because a ResizeObserver sets the offset, and it reports only after layout.
  await expect.poll(() => title() - button.getBoundingClientRect().bottom).toBeGreaterThanOrEqual(0);
  fireEvent.click(button);
  // Needs no polling: the offset goes in the same commit that removes the bar.
  expect(title()).toBe(0);
});

it("ends the look", () => {
  const before = getActiveTheme();
  setThemeTryOn(OFFERED_THEMES[1]!, "/profile/themes/new");
  open("/chat");
  fireEvent.click(screen.getByRole("button", { name: "Отменить примерку" }));
  expect(getActiveTheme()).toBe(before);
  expect(screen.queryByRole("button")).toBeNull();
});
