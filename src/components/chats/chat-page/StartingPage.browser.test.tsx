/*
 * Renders the starting page in an in-memory router and checks what it shows at once and after ten
 * seconds of faked time.
 */
import { act, cleanup, render, screen } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, expect, it, vi } from "vitest";
import { StartingPage } from "./StartingPage";

// Hoisted above the imports, so the language is stored before an imported module can read it; the
// names looked up below are Russian.
vi.hoisted(() => localStorage.setItem("velk:lang", "ru"));

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

it("lets people go elsewhere while nothing comes, and says after ten seconds why", () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  render(
    <MemoryRouter initialEntries={["/chat"]}>
      <StartingPage />
    </MemoryRouter>,
  );
  expect(screen.getByRole("link", { name: "Музыка" })).toBeTruthy();
  expect(screen.getByRole("status", { name: "Загрузка…" })).toBeTruthy();
  expect(screen.queryByRole("alert")).toBeNull();
  act(() => void vi.advanceTimersByTime(10_000));
  expect(screen.getByRole("alert").textContent).toBe("Нет соединения с сервером");
});
