import { cleanup, render, screen } from "@testing-library/react";
import { afterEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { centreFocusedFields, updateAppHeight, useNarrowScreen, watchAppHeight } from ".";

afterEach(cleanup);

const height = () => document.documentElement.style.getPropertyValue("--app-height");

function Layout() {
  return <output>{useNarrowScreen() ? "narrow" : "wide"}</output>;
}

it("lays out by width and height, and follows the window", async () => {
  render(<Layout />);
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

it("brings a focused field to the middle of its area", async () => {
  await page.viewport(400, 600);
  const undo = centreFocusedFields();
  render(
    <div data-testid="area" style={{ height: 200, overflow: "auto" }}>
      <div style={{ height: 150 }} />
      <input style={{ height: 20, display: "block" }} />
      <div style={{ height: 500 }} />
    </div>,
  );
  screen.getByRole("textbox").focus();
  await vi.waitFor(() => expect(Math.abs(screen.getByTestId("area").scrollTop - 60)).toBeLessThan(10));
  undo();
});
