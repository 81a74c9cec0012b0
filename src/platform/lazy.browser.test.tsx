/*
 * Runs lazily loaded parts through a failed fetch and the recovery after it. Each test wraps a
 * component with `fetched`, whose loader rejects until `isOnline` turns true, renders it through
 * `lazySheet` or `lazyPart`, and moves the fake clock with `settle` before it looks at the screen.
 * A sheet gives up and waits for a tap, while a part retries on its own timer.
 */
import { act, cleanup, render, screen } from "@testing-library/react";
import { type ComponentType, useState } from "react";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { setLanguage } from "@/platform/i18n";
import { toasts } from "@/platform/toast";
import { lazyPart, lazySheet } from "./lazy";

/** Code that can't be had until the network is back. */
let isOnline: boolean;
/**
 * Reads `isOnline` at each call, so the same loader can fail first and succeed later.
 */
const fetched = <Component,>(component: Component) =>
  vi.fn(async () => {
    if (!isOnline) throw new TypeError("Failed to fetch dynamically imported module");
    return { default: component };
  });
/**
 * Even 0 ms is of use: the async advance lets the loader's promise settle inside `act`, so the
 * state it sets is rendered before the next check.
 */
const settle = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  vi.useFakeTimers();
  setLanguage("ru");
  isOnline = false;
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  // The toast list belongs to the module and would carry over into the next test.
  toasts.set([]);
});

interface SheetProps {
  open: boolean;
  onClose: () => void;
}
/**
 * Owns the open state as a real screen does, so the sheet's `onClose` shows in the button's text.
 */
function Page({ sheet: Sheet }: { sheet: ComponentType<SheetProps> }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        {isOpen ? "open" : "closed"}
      </button>
      <Sheet open={isOpen} onClose={() => setOpen(false)} />
    </>
  );
}

it("closes a sheet that can't be had, and fetches it with the next tap", async () => {
  const load = fetched(({ open }: SheetProps) => open && <dialog open />);
  render(<Page sheet={lazySheet(load)} />);
  await settle();
  // A closed sheet stays at attempt 0, which fetches nothing.
  expect(load).not.toHaveBeenCalled();

  const button = screen.getByRole("button");
  act(() => button.click());
  await settle();
  expect(button.textContent).toBe("closed");
  expect(toasts.get().map(({ text }) => text)).toEqual(["Не удалось открыть"]);

  isOnline = true;
  // The failure closed the sheet and so put its attempt back to 0; opening it makes that 1 again,
  // which starts a new fetch.
  act(() => button.click());
  await settle();
  expect(screen.getByRole("dialog")).toBeTruthy();
});

it("keeps a needed part's place until its code is there", async () => {
  const load = fetched(() => <main />);
  const Gate = lazyPart(load, ({ hasFailed }) => <p>{hasFailed ? "missing" : "on its way"}</p>);
  render(<Gate />);
  await settle();
  expect(screen.getByText("on its way")).toBeTruthy();
  // The retry timer, not the failure itself, raises the count behind `hasFailed`, so the text
  // changes only after 3000 ms. The second fetch starts then and fails too.
  await settle(3000);
  expect(screen.getByText("missing")).toBeTruthy();

  isOnline = true;
  await settle(3000);
  expect(screen.getByRole("main")).toBeTruthy();
  cleanup();
  render(<Gate />); // at once from now on
  expect(screen.getByRole("main")).toBeTruthy();
  // Two failures offline and one success; the second render finds the component already in the
  // source and fetches nothing.
  expect(load).toHaveBeenCalledTimes(3);
});
