/*
 * Checks both ways out of a theme try-on through the banner: back to the editor's path, and
 * cancelling. The try-on lives in a store outside the rendered tree, so each test sets it before
 * rendering and afterEach resets it.
 */
import { cleanup, fireEvent, render, screen } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, expect, it } from "vitest";
import { getActiveTheme, OFFERED_THEMES, setThemeTryOn } from "@/stores/theme";
import { ThemeTryOnBanner } from "./ThemeTryOnBanner";

afterEach(() => {
  cleanup();
  setThemeTryOn(null);
});

const open = (path: string) =>
  render(
    <MemoryRouter initialEntries={[path]}>
      <ThemeTryOnBanner />
    </MemoryRouter>,
  );

it("leads back to the editor, where it is gone", () => {
  setThemeTryOn(OFFERED_THEMES[1]!, "/profile/themes/new");
  open("/chat");
  fireEvent.click(screen.getByRole("button", { name: "К редактору" }));
  // The try-on still runs here: the banner is gone because the path is now the one it started
  // from.
  expect(screen.queryByRole("button")).toBeNull();
});

it("ends the look", () => {
  const before = getActiveTheme();
  setThemeTryOn(OFFERED_THEMES[1]!, "/profile/themes/new");
  open("/chat");
  fireEvent.click(screen.getByRole("button", { name: "Отменить примерку" }));
  expect(getActiveTheme()).toBe(before);
  expect(screen.queryByRole("button")).toBeNull();
});
