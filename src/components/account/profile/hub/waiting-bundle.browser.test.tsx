/*
 * Renders the footer and the admin card in a real browser against a faked Android shell, and
 * checks what they show and store about over-the-air clients. The hoisted block runs before the
 * imports are evaluated, so modules meet the fake as they load. Both tests share that fake and
 * localStorage, which is why the pending record and the test flag are removed after each.
 */
import { cleanup, render, screen } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { raise } from "@/platform/events";
import { AdminCard } from "./CommunityCards";
import { Footer } from "./Footer";
import "@/styles/index.css";

/** A phone app of build 40 that has just switched to a client from the air, and whose updater doesn't answer. */
const phone = vi.hoisted(() => {
  // The queries below look for Russian labels, so the language is stored before the modules load.
  localStorage.setItem("velk:lang", "ru");
  const switched: string[] = [];
  const CapacitorUpdater = {
    current: async () => ({ bundle: { id: "b7" } }),
    list: async () => ({ bundles: [] }),
    // Notes the id and then rejects: the test can see which bundle was asked for, and the failed
    // switch leads the button back to its enabled state.
    set: async ({ id }: { id: string }) => {
      switched.push(id);
      throw new Error("no such bundle");
    },
  };
  const App = { getInfo: async () => ({ build: "40" }), addListener: async () => ({ remove() {} }) };
  Object.assign(globalThis, {
    CapacitorCustomPlatform: { name: "android", plugins: { App, CapacitorUpdater } },
  });
  return { switched };
});

afterEach(() => {
  cleanup();
  localStorage.removeItem("velk:ota-pending");
  localStorage.removeItem("velk:ota-test");
});

it("tells which client runs, and changes to a newer one when asked", async () => {
  render(<Footer />);
  await screen.findByLabelText("Обновлено по воздуху (OTA)");
  expect(screen.getByText(/· Android 40/)).toBeTruthy();
  const record = { id: "b8", version: "1.1-8", build: 8, tried: false };
  localStorage.setItem("velk:ota-pending", JSON.stringify(record));
  // Writing to storage tells a mounted footer nothing. The event makes it look at once rather than
  // at the next timed look, a minute later.
  raise("velk:ota-pending");
  const button = await screen.findByRole("button", { name: "Обновить сейчас" });
  expect(screen.queryByLabelText("Обновлено по воздуху (OTA)")).toBeNull();
  await userEvent.click(button);
  expect(phone.switched).toEqual(["b8"]);
  // the new client didn't start: the button can be pressed again
  await vi.waitFor(() => expect(button).toHaveProperty("disabled", false));
});

it("follows the test channel", async () => {
  render(<AdminCard />, { wrapper: MemoryRouter });
  const channel = screen.getByRole("switch", { name: "Тестовый канал обновлений" });
  await userEvent.click(channel);
  expect(channel.getAttribute("aria-checked")).toBe("true");
  screen.getByText("Новый интерфейс приходит сюда раньше, чем остальным");
  expect(localStorage.getItem("velk:ota-test")).toBe("1");
});
